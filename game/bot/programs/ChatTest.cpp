#include "game/bot/programs/BotProgram.h"
#include "json/Text.h"

namespace {

// A text that has caused trouble in some program, and the number of messages to split it into. Cuts, and the
// end of the text, may be in the middle of a character.
struct EvilText {
  int pieces;
  std::string_view text;
};

constexpr EvilText evilTexts[] = {
    {1,  // a word that programs print
     "undefined"},
    {1,  // a division that overflows
     "-9223372036854775808/-1"},
    {1,  // punctuation
     "<>?:\"{}|_+"},
    {1,  // control characters
     "\001\002\003\004\005\006\007\010\016\017\020\021\022\023\024\025\026\027\030\031\032"
     "\033\034\035\036\037"},
    {1,  // more of them, cut short
     "\302\200\302\201\302\202\302\203\302\204\302\206\302\207\302\210\302\211\302\212"
     "\302\213\302\214\302\215\302\216\302\217\302\220\302\221\302\222\302\223\302\224"
     "\302\225\302\226\302\227\302\230\302\231\302\232\302\233\302\234\302"},
    {1,  // white space, cut short
     "\013\014 \302\205\302\240\341\232\200\342\200\200\342\200\201\342\200\202"
     "\342\200\203\342\200\204\342\200\205\342\200\206\342\200\207\342\200\210\342\200\211"
     "\342\200\212\342\200\213\342\200\250\342\200\251\342\200\257\342\201"},
    {1,  // invisible characters, cut short
     "\302\255\330\200\330\201\330\202\330\203\330\204\330\205\330\234\333\235\334\217"
     "\341\240\216\342\200\213\342\200\214\342\200\215\342\200\216\342\200\217\342\200\252"
     "\342\200\253\342\200\254\342\200\255\342\200\256\342\201\240\342\201"},
    {1,  // a byte-order mark
     "\357\273\277"},
    {1,  // symbols
     "∑∏√∞≈≠±∂∫Ω"},
    {1,  // symbols
     "åßçøñüéîœ¿æ"},
    {1,  // Cyrillic capitals, cut short
     "ЁЂЃЄЅІЇЈЉЊЋЌЍЎЏАБВГДЕЖЗИЙКЛМНОПРСТУФХЦЧШЩЪЫЬЭЮ\320"},
    {1,  // raised digits
     "⁰⁴⁵"},
    {2,  // Thai letters with several marks each
     "ก\340\271\207\340\271\207\340\271\207\340\271\207\340\271\207\340\271\207"
     "\340\271\207\340\271\207\340\271\207\340\271\207\340\271\207\340\271\207 ม"
     "\340\271\211\340\271\211\340\271\211\340\271\211\340\271\211\340\271\211\340\271\211"
     "\340\271\211\340\271\211\340\271\211\340\271\211\340\271\211 ด\340\271\214"
     "\340\271\214\340\271\214\340\271\214\340\271\214\340\271\214\340\271\214\340\271\214"
     "\340\271\214\340\271\214\340\271\214\340\271\214"},
    {1,  // a tag with the wrong quotes
     "<hero name=“Pell”>"},
    {1,  // Japanese
     "夕方の空はいつもきれいです。"},
    {1,  // Korean
     "저녁 하늘은 언제나 아름답습니다."},
    {1,  // faces
     "ヽ(◕‿◕)ノ"},
    {1,  // faces
     "(ノಠ益ಠ)ノ彡┻━┻"},
    {1,  // emoji
     "❤\357\270\217💛💚💙💜"},
    {1,  // emoji
     "1\357\270\217\342\203\2432\357\270\217\342\203\2433\357\270\217\342\203\243#"
     "\357\270\217\342\203\243"},
    {1,  // emoji
     "🇩🇰🇳🇵🇧🇷🇯🇵"},
    {1,  // emoji
     "👩\342\200\215🚀👨\342\200\215👩\342\200\215👧\342\200\215👦🏴\342\200\215☠\357\270"
     "\217"},
    {1,  // wide digits
     "１２３"},
    {2,  // Arabic
     "\330\247\331\204\331\205\330\263\330\247\330\241 \330\254\331\205\331\212\331\204 "
     "\330\257\330\247\330\246\331\205\330\247 \331\201\331\210\331\202 \330\247\331\204"
     "\330\272\331\212\331\210\331\205 \331\210\330\247\331\204\330\254\331\205\331\212"
     "\330\271 \331\201\331\212 \330\247\331\204\330\250\331\212\330\252"},
    {1,  // Hebrew with points
     "\327\224\326\270\327\242\326\266\327\250\326\266\327\221 \327\231\326\270\327\244"
     "\326\266\327\224 \327\252\326\270\326\274\327\236\326\264\327\231\327\223"},
    {1,  // a word between direction marks
     "\342\200\252\342\200\252test\342\200\252"},
    {1,  // a word between direction marks
     "\342\201\240test\342\201\240\342\200\253"},
    {4,  // letters with very many marks
     "T\314\200\314\214\314\230\314\244\314\260\314\274h\314\252\314\266\315\202\315\216"
     "\315\232\315\246e\315\224\315\240\315\254\314\211\314\225\314\241 \314\217\314\233"
     "\314\247\314\263\314\277\315\213l\314\271\315\205\315\221\315\235\315\251\314\206a"
     "\315\243\314\200\314\214\314\230\314\244\314\260m\314\236\314\252\314\266\315\202"
     "\315\216\315\232p\315\210\315\224\315\240\315\254\314\211\314\225s\314\203\314\217"
     "\314\233\314\247\314\263\314\277 \314\255\314\271\315\205\315\221\315\235\315\251a"
     "\315\227\315\243\314\200\314\214\314\230\314\244r\314\222\314\236\314\252\314\266"
     "\315\202\315\216e\314\274\315\210\315\224\315\240\315\254\314\211 \315\246\314\203"
     "\314\217\314\233\314\247\314\263l\314\241\314\255\314\271\315\205\315\221\315\235a"
     "\315\213\315\227\315\243\314\200\314\214\314\230t\314\206\314\222\314\236\314\252"
     "\314\266\315\202e\314\260\314\274\315\210\315\224\315\240\315\254 \315\232\315\246"
     "\314\203\314\217\314\233\314\247t\314\225\314\241\314\255\314\271\315\205\315\221o"
     "\314\277\315\213\315\227\315\243\314\200\314\214n\315\251\314\206\314\222\314\236"
     "\314\252\314\266i\314\244\314\260\314\274\315\210\315\224\315\240g\315\216\315\232"
     "\315\246\314\203\314\217\314\233h\314\211\314\225\314\241\314\255\314\271\315\205t"
     "\314\263\314\277\315\213\315\227\315\243\314\200"},
    {3,  // letters upside down
     "˙ʇɥƃıuoʇ ǝʇɐl ǝɹɐ sdɯɐl ǝɥʇ puɐ 'pɹɐoq uo sı ʎpoqʎɹǝʌƎ"},
    {2,  // wide letters
     "Ｔｈｅ　ｌａｍｐｓ　ａｒｅ　ｌａｔｅ　ｔｏｎｉｇｈｔ"},
    {1,  // bold letters from mathematics
     "𝐭𝐡𝐞 𝐥𝐚𝐦𝐩𝐬 𝐚𝐫𝐞 𝐥𝐚𝐭𝐞"},
    {1,  // scripts
     "<script>alert(123)</script>"},
    {1,  // scripts
     "&lt;script&gt;alert(&#39;123&#39;);&lt;/script&gt;"},
    {1,  // scripts
     "<p style=\"width: expression(alert(123))\">"},
    {1,  // commands to a database
     "1;DROP TABLE players"},
    {1,  // commands to a database
     "1'; DROP TABLE players-- 1"},
    {1,  // commands to a shell
     "; touch /tmp/here"},
    {1,  // commands to a shell
     "$(touch /tmp/here)"},
    {1,  // commands to a shell
     "--version"},
    {1,  // commands to a shell
     "eval(\"print 1\")"},
    {2,  // a document that asks for a file
     "<?xml version=\"1.0\"?><!DOCTYPE a [<!ENTITY b SYSTEM \"file:///etc/hostname\">]><a>"
     "&b;</a>"},
    {1,  // variables
     "$HOME"},
    {1,  // variables
     "ENV['HOME']"},
    {1,  // paths to parent folders
     "../../../../../../../../../../../etc/hostname%00"},
    {1,  // paths to parent folders
     "../../../../../../../../../../../etc/hosts"},
    {1,  // functions for a shell
     "() { 0; }; touch /tmp/here"},
    {1,  // functions for a shell
     "() { _; } >_[$($())] { touch /tmp/here; }"},
    {1,  // names of devices
     "CON"},
    {1,  // names of devices
     "CLOCK$"},
    {1,  // names of devices
     "COM1"},
    {1,  // a command from other chats
     "/send \"file\" 0 0 0"},
    {1,  // place names that word filters reject
     "Scunthorpe"},
    {1,  // place names that word filters reject
     "Penistone"},
    {1,  // an address that word filters reject
     "https://www.penisland.example/"},
    {2,  // a plain sentence
     "If you are reading this, the lamps are lit and everybody is on board."},
    {1,  // commands to a terminal
     "\033[31mred\033[0m"},
    {1,  // commands to a terminal
     "\033[2J\033[1;1Htop"},
    {1,  // commands to a terminal
     "\033[8mhidden\033[0m"},
    {1,  // control keys
     "back\010\010\010\007bell"},
    {2,  // marks without letters
     "\330\220\330\221\330\222\330\223\330\224\330\225\330\226\330\227 \331\222\331\223"
     "\331\224\331\225\331\226\331\227\340\244\274\340\244\201\340\244\202\340\244\203\340"
     "\245\215\340\245\222\340\245\221\340\245\223\340\245\224"},
};

// Sends texts to the chat that often cause trouble.
struct ChatTestEvilStringsSmokeStrategy final : BotProgram {
  void Program(SmokeTool& bot) override {
    bot.WaitForSkyholmLoad();
    bot.GoToChat();
    for (const auto& [pieces, text] : evilTexts) {
      const size_t length = (text.size() + pieces - 1) / pieces;
      for (size_t begin = 0; begin < text.size(); begin += length)
        bot.SendChatMessage(Json::RepairUtf8(text.substr(begin, length)));
    }
  }
};
const Json::Registered<ChatTestEvilStringsSmokeStrategy> registered;

}  // namespace
