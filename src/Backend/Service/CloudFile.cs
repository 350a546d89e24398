using System.Buffers.Binary;
using System.Data.Common;
using System.Security.Cryptography;
using System.Text;
using Microsoft.Data.Sqlite;
using SQLitePCL;

namespace Backend;

/// <summary>A SQLite file, which several processes may share.</summary>
internal sealed class CloudFile : CloudStore
{
    /// <summary>What the names of its files end with. The last one is the file itself, which the others belong
    /// to.</summary>
    public static readonly string[] Parts = ["-shm", "-wal", ""];

    private const int LongestWait = 30_000;

    /// <summary>What is in the log comes into the file itself so often, beside the others, and sooner where that is
    /// much.</summary>
    private const int TidyMilliseconds = 5000;
    private const int BusyTidyMilliseconds = 500;
    private const int MuchLog = 4 << 20;

    /// <summary>Where people write without a pause, it has to be done at a write once, after so many bytes. On a small
    /// disk that is sooner: what is in the log takes up room twice.</summary>
    private const int LongestLog = 20 << 20;

    /// <summary>Every file bears it, after a mark that no damage leaves. One more whenever earlier programs would take
    /// what is in it for something else.</summary>
    private const int Format = 1;
    private const int Mark = 0x5469 << 16;

    /// <summary>Two writes that are closer may bear the same time.</summary>
    private static readonly TimeSpan SameTime = TimeSpan.FromMilliseconds(100);

    private static readonly TimeSpan LongestTrust =
        OperatingSystem.IsWindows() ? TimeSpan.Zero : TimeSpan.FromSeconds(1);

    private readonly SqliteConnection _connection;
    private readonly string _log;
    private readonly CancellationTokenSource _end = new();
    private readonly ReaderWriterLockSlim _aside = new();
    private DiskFlush _flush;
    private Task? _tidying;
    private long _tidied;
    private DateTime _written;
    private DateTime _askedAt;
    private long _version;

    /// <param name="isDamaged">Reads what there is of a file that is not whole, and waits for no writer.</param>
    public CloudFile(string path, bool isDamaged = false)
    {
        var patience = isDamaged ? 2 : 30;
        var file = new FileInfo(path);
        _log = file.FullName + "-wal";
        _flush = new DiskFlush(_log, TimeSpan.FromSeconds(1));
        file.Directory?.Create();
        _connection = new SqliteConnection(new SqliteConnectionStringBuilder
        {
            DataSource = file.FullName, DefaultTimeout = patience, Pooling = false,
        }.ToString());
        try
        {
            // A file out of a backup may be write-protected, for whose it is as well.
            KeepPrivate(file.FullName);
            _connection.Open();
            KeepPrivate(file.FullName);
            Run($"PRAGMA busy_timeout = {patience * 1000}");
            if (!isDamaged)
                CheckFormat();
            if (isDamaged)
                Run("PRAGMA writable_schema = ON");
            // With a write-ahead log readers never wait, and a process that dies leaves whole transactions only. The
            // log reaches the disk beside them, for waiting for it at every write would hold up who asks next.
            Run("PRAGMA journal_mode = WAL");
            Run("PRAGMA synchronous = NORMAL");
            Number("SELECT count(*) FROM sqlite_master");
        }
        catch
        {
            Dispose();
            throw;
        }
    }

    /// <summary>Opens a file that is whole. A damaged one is put aside, and what can be saved of it is in its
    /// place.</summary>
    /// <param name="damaged">Where the damaged file lies now, if it was.</param>
    public static CloudFile Open(string path, out string? damaged)
    {
        // Whoever starts at the same moment would put the new file aside as well.
        using var turn = TakeTurn(path);
        Salvage.Finish(path);
        damaged = null;
        try
        {
            CloudFile file = new(path);
            if (file.IsWhole && !(file.IsEmpty && File.Exists(GoodCopy.PathOf(path))))
                return file;
            file.Dispose();
        }
        catch (SqliteException error) when (IsDamage(error))
        {
            // Not even its first page can be read.
        }

        damaged = Salvage.Replace(path);
        return new(path);
    }

    /// <summary>Held by who opens, copies or replaces the file. The system lets go of it however the process
    /// ends.</summary>
    public static FileStream TakeTurn(string path)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(Path.GetFullPath(path))!);
        var turn = path + ".lock";
        for (var waited = 0; ; waited += 10)
            try
            {
                return new(turn, FileMode.OpenOrCreate, FileAccess.Write, FileShare.None);
            }
            catch (IOException) when (File.Exists(turn) && waited < LongestWait)
            {
                Thread.Sleep(10);
            }
    }

    public static bool IsDamage(SqliteException error) =>
        error.SqliteErrorCode is raw.SQLITE_NOTADB or raw.SQLITE_CORRUPT ||
        error.SqliteExtendedErrorCode == raw.SQLITE_IOERR_READ;

    /// <summary>Works on a thread and a connection of its own. Once this one is closed, nothing begins any more and all
    /// has ended: the file may be gone then.</summary>
    public Task<T> DoAside<T>(Func<CloudFile, T> work) => Task.Run(() =>
    {
        _aside.EnterReadLock();
        try
        {
            _end.Token.ThrowIfCancellationRequested();
            using CloudFile another = new(_connection.DataSource);
            return work(another);
        }
        finally
        {
            _aside.ExitReadLock();
        }
    }, _end.Token);

    /// <summary>Others ask while somebody writes, so nothing that takes a slow disk long is done on this thread. Who
    /// has written waits for <see cref="OnDiskAsync"/>.</summary>
    public void ServeMany()
    {
        var most = Math.Clamp(Room.Of(_log) / 10, MuchLog, LongestLog);
        Run($"PRAGMA wal_autocheckpoint = {most / Number("PRAGMA page_size")}");
        Run($"PRAGMA journal_size_limit = {MuchLog}");
        _flush = new DiskFlush(_log, TimeSpan.Zero);
        _tidying = Task.CompletedTask;
    }

    /// <summary>Where nobody else asks, that takes a second, for which nobody waits.</summary>
    public override Task<bool> OnDiskAsync() => _tidying is null ? base.OnDiskAsync() : _flush.DoneAsync();

    /// <summary>Without the tables that it had, not even the check may run.</summary>
    public bool IsWhole => Read(() => Number("PRAGMA user_version") is var seal && (seal == 0 || seal == SealOfTables))
        && Text("PRAGMA quick_check(1)") == "ok";

    /// <summary>A new one, or nothing is left of it.</summary>
    private bool IsEmpty => Number("SELECT count(*) FROM sqlite_master") == 0;

    /// <summary>SQLite calls a file whole whose tables have lost a name or gained another one.</summary>
    private long SealOfTables => BinaryPrimitives.ReadInt32LittleEndian(SHA256.HashData(Encoding.UTF8.GetBytes(Text("""
        SELECT group_concat(concat_ws(' ', type, name, tbl_name, sql), ';' ORDER BY name) FROM sqlite_master
        """) ?? ""))) | 1;

    /// <summary>From now on the file is only whole with just the tables that it has.</summary>
    public override void Seal()
    {
        if (Number("PRAGMA application_id") != Mark + Format)
            Run($"PRAGMA application_id = {Mark + Format}");
        var seal = SealOfTables;
        if (Number("PRAGMA user_version") != seal)
            Run($"PRAGMA user_version = {seal}");
    }

    /// <summary>Asked for many times a second, so the file is only opened once the log beside it looks changed: what is
    /// written there later has another time. Some systems note that time late, and some not at all.</summary>
    public override long Version
    {
        get
        {
            var (now, written) = (DateTime.UtcNow, File.GetLastWriteTimeUtc(_log));
            if (written != _written || now - written < SameTime || (now - _askedAt).Duration() > LongestTrust)
                (_version, _written, _askedAt) = (Number("PRAGMA data_version"), written, now);
            return _version;
        }
    }

    protected override string BeginWrite => "BEGIN IMMEDIATE";

    protected override string BeginRead => "BEGIN";

    public override bool IsBusy(DbException error) =>
        error is SqliteException { SqliteErrorCode: raw.SQLITE_BUSY or raw.SQLITE_LOCKED };

    public override bool IsUnable(DbException error) => error is SqliteException
    {
        SqliteErrorCode: raw.SQLITE_FULL or raw.SQLITE_READONLY or raw.SQLITE_IOERR or raw.SQLITE_CANTOPEN
            or raw.SQLITE_CORRUPT,
    };

    /// <summary>Nothing that was deleted is left in the file. Whoever else is at it won't be waited for.</summary>
    public void Tidy()
    {
        try
        {
            Run("PRAGMA busy_timeout = 1000");
            Run("VACUUM");
        }
        catch (SqliteException error)
        {
            Log.Warning("[Cloud] What was deleted may still lie in the file: " + error.Message);
        }
    }

    /// <summary>Ends what another thread is doing with this connection.</summary>
    public void Interrupt() => raw.sqlite3_interrupt(_connection.Handle);

    public override void Dispose()
    {
        _end.Cancel();
        _aside.EnterWriteLock();
        _aside.ExitWriteLock();
        _flush.Dispose();
        base.Dispose();
        _connection.Dispose();
    }

    protected override void Written()
    {
        _flush.Begin();
        var now = Environment.TickCount64;
        if (_tidying?.IsCompleted != true || now - _tidied < BusyTidyMilliseconds ||
            now - _tidied < TidyMilliseconds && !(new FileInfo(_log) is { Exists: true, Length: > MuchLog }))
            return;
        _tidied = now;
        // Once more for what is written meanwhile. Only when all is in the file, the log begins anew.
        _tidying = DoAside(static file => file.Run("PRAGMA wal_checkpoint") + file.Run("PRAGMA wal_checkpoint"));
    }

    protected override DbCommand Compile(string sql, int parameters)
    {
        var command = _connection.CreateCommand();
        command.CommandText = sql;
        for (var i = 1; i <= parameters; i++)
            command.Parameters.Add(new SqliteParameter { ParameterName = $"${i}" });
        return command;
    }

    protected override void RollBack()
    {
        if (raw.sqlite3_get_autocommit(_connection.Handle) == 0)
            Run("ROLLBACK");
    }

    /// <exception cref="CloudException">A newer program has kept it, which only such a one can go on with.</exception>
    private void CheckFormat()
    {
        if (Number("PRAGMA application_id") - Mark is > Format and < 1 << 16)
            throw new CloudException(
                CloudError.Unknown,
                "Everything here was last kept by a newer version. Please install that again: nothing is lost.");
    }

    /// <summary>Passwords and progress are nobody else's business on this computer. New files beside it take over its
    /// rights.</summary>
    private static void KeepPrivate(string path)
    {
        if (OperatingSystem.IsWindows())
            return;
        foreach (var part in Parts)
            if (File.Exists(path + part))
                File.SetUnixFileMode(path + part, UnixFileMode.UserRead | UnixFileMode.UserWrite);
    }
}
