using Microsoft.Data.Sqlite;
using SQLitePCL;

namespace Backend;

/// <summary>Copies a server's write-ahead log to the main file on another thread. A write only copies it if the log has
/// grown large.</summary>
internal sealed class LogCopier
{
    /// <summary>How often the log is copied.</summary>
    private const int CopyMilliseconds = 60_000;

    /// <summary>The shortest time between two copies, even if the log is large.</summary>
    private const int MinCopyMilliseconds = 500;

    /// <summary>From this number of new pages on, the log is copied early.</summary>
    private const int ManyPages = 1000;

    /// <summary>From this size on, the log is copied during a write, in case the background copies are too slow. It is
    /// smaller on a small disk, where data in the log takes up space twice.</summary>
    private const int MaxLogBytes = 32 << 20;
    private const int MinLogBytes = 4 << 20;

    /// <summary>How often the log is copied in succession at most.</summary>
    private const int MaxCopies = 10;

    /// <summary>A copy with no more new pages than this is the last one.</summary>
    private const int MaxPagesOfLastCopy = 250;

    private static readonly Task<long?> NoCopy = Task.FromResult<long?>(0);

    private readonly SqliteStore _file;
    private readonly sqlite3 _connection;
    private readonly long _maxLogPages;

    /// <summary>The last background copy. The result is the length of the log in pages; null if a reader, such as a
    /// backup, has prevented the copying.</summary>
    private Task<long?> _copy = NoCopy;
    private long _copiedAt;

    /// <param name="connection">The connection by which the file is written.</param>
    public LogCopier(SqliteStore file, sqlite3 connection, string logPath)
    {
        (_file, _connection) = (file, connection);
        var maxLogBytes = Math.Clamp(DiskSpace.FreeBytes(logPath) / 10, MinLogBytes, MaxLogBytes);
        _maxLogPages = maxLogBytes / file.QueryNumber("PRAGMA page_size");
        file.Execute($"PRAGMA wal_autocheckpoint = {_maxLogPages}");
        // The file keeps its size when the log is reused. To shorten it takes longer than most calls.
        file.Execute($"PRAGMA journal_size_limit = {maxLogBytes / 2}");
    }

    /// <summary>Begins a copy in the background if it is time.</summary>
    public void OnCommitted()
    {
        if (!_copy.IsCompleted)
            return;
        if (_copy != NoCopy)
        {
            var logPages = _copy.IsCompletedSuccessfully ? _copy.Result : 0;
            _copy = NoCopy;
            // When a backup ends, the log may have hundreds of megabytes, which mustn't be copied during a write.
            _file.Execute($"PRAGMA wal_autocheckpoint = {(logPages is null ? 0 : _maxLogPages)}");
            if (logPages > _maxLogPages / 4)
                CopyRest();
        }

        var now = Environment.TickCount64;
        if (now - _copiedAt < MinCopyMilliseconds)
            return;
        if (now - _copiedAt < CopyMilliseconds && CountWrittenPages(reset: false) < ManyPages)
            return;

        _copiedAt = now;
        CountWrittenPages(reset: true);
        _copy = _file.RunAsync(CopyRepeatedly);
    }

    /// <summary>Copies the log several times, to include what is written meanwhile, so that little is left for a write.
    /// The log is only reused once it was copied completely.</summary>
    private static long? CopyRepeatedly(SqliteStore file)
    {
        var copiedBefore = 0L;
        var log = Copy(file);
        for (var count = 1; count < MaxCopies; count++)
        {
            if (count > 1 && log.Copied - copiedBefore <= MaxPagesOfLastCopy)
                break;
            copiedBefore = log.Copied;
            log = Copy(file);
        }

        return log.Copied == copiedBefore && log.Copied < log.Pages ? null : log.Pages;
    }

    /// <summary>Copies the log to the main file, and returns how many pages it has, and how many were copied so
    /// far.</summary>
    private static (long Pages, long Copied) Copy(SqliteStore file) =>
        file.Query("PRAGMA wal_checkpoint", static row => (row.GetInt64(1), row.GetInt64(2))).First();

    /// <summary>Returns how many pages the connection has written since the last reset.</summary>
    private int CountWrittenPages(bool reset)
    {
        const int writtenPages = 9;
        raw.sqlite3_db_status(_connection, writtenPages, out var count, out _, reset ? 1 : 0);
        return count;
    }

    /// <summary>Copies what was written during a background copy, so that a long log is reused. Without a pause between
    /// writes it would reach its limit, and one of them would take ten times as long. Not done for a short log, since
    /// all calls wait for the disk meanwhile.</summary>
    private void CopyRest()
    {
        try
        {
            _file.Execute("PRAGMA wal_checkpoint");
        }
        catch (SqliteException)
        {
            // The disk may be full. The last write is committed all the same, and the next copy includes it.
        }
    }
}
