using System.Data.Common;
using System.Text;
using Microsoft.Data.Sqlite;
using SQLitePCL;

namespace Backend;

internal static class StoredText
{
    /// <summary>A text as it lies in the file, until the next row: years have hundreds of thousands, of which nobody
    /// needs a copy.</summary>
    public static ReadOnlySpan<byte> Utf8(this DbDataReader row, int column) =>
        row is SqliteDataReader { Handle: { } columns } ? raw.sqlite3_column_blob(columns, column)
            : Encoding.UTF8.GetBytes(row.GetString(column));
}
