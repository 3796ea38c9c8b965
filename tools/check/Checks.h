#pragma once

class ContentReading;

// Each stands in a file of its own.
void CheckRecords(ContentReading& content);
void CheckTables(ContentReading& content);
void CheckMoves(ContentReading& content);
void CheckLayouts(ContentReading& content);
