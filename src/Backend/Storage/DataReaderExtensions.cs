using System.Data.Common;
using System.Text;
using Microsoft.Data.Sqlite;
using SQLitePCL;

namespace Backend;

internal static class DataReaderExtensions
{
    /// <summary>Returns a text column as UTF-8. With SQLite it isn't copied, and so is valid only until the next
    /// row.</summary>
    public static ReadOnlySpan<byte> GetUtf8(this DbDataReader row, int column) =>
        row is SqliteDataReader { Handle: { } columns } ? raw.sqlite3_column_blob(columns, column)
            : Encoding.UTF8.GetBytes(row.GetString(column));
}
