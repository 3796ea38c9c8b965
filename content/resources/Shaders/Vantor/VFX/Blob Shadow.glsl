// A soft spot on the ground. Its vertices say how dark it is.
#define SPREAD 1.8  // our figures are slim
#pragma include Ground
void main() { result = Shade(Tint.a * (3.0 - 2.0 * Tint.a)); }
