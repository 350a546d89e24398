using System.Collections.Concurrent;
using System.ComponentModel;
using System.Diagnostics;
using Npgsql;

namespace CloudServer.Tests;

/// <summary>A PostgreSQL server for these tests, which is reached through a socket in a temporary folder. It runs until
/// all tests have ended.</summary>
internal sealed class Postgres
{
    private static readonly Lazy<Postgres> Shared = new(static () => new());
    private static readonly ConcurrentBag<Postgres> Started = [];
    private static readonly ConcurrentBag<string> Empty = [];
    private static int _databases;

    private readonly string _folder = Directory.CreateTempSubdirectory("postgres").FullName;
    private readonly string _programs;

    /// <summary>Starts a server that the test can kill. Skips the test if PostgreSQL isn't installed.</summary>
    public Postgres()
    {
        Assert.SkipWhen(Programs() is null, "PostgreSQL is not installed here.");
        _programs = Programs()!;
        // PostgreSQL refuses to run as root.
        if (Environment.UserName == "root")
            Run("chown", "postgres", _folder);
        try
        {
            RunAs("initdb", "-D", Data, "-U", "postgres", "-A", "trust", "-E", "UTF8", "--locale=C", "--no-sync");
        }
        catch (Exception error) when (error is Win32Exception or InvalidOperationException)
        {
            // PostgreSQL is incomplete, or refuses a user without a name.
            Assert.Skip($"PostgreSQL can't be used here: {error.Message}");
        }

        Start();
        Started.Add(this);
    }

    private string Data => Path.Combine(_folder, "data");

    /// <summary>Returns the connection string of an empty database on the shared server.</summary>
    public static string Database() => Empty.TryTake(out var database) ? database : Shared.Value.NewDatabase();

    /// <summary>Keeps an unused database for the next test, because creating one writes a thousand files.</summary>
    public static void GiveBack(string database)
    {
        Execute(database, """
            DO $$
            DECLARE name text;
            BEGIN
                FOR name IN SELECT tablename FROM pg_tables WHERE schemaname = 'public' LOOP
                    EXECUTE 'DELETE FROM ' || name;
                END LOOP;
            END $$
            """);
        Empty.Add(database);
    }

    public static void Execute(string database, string sql)
    {
        using NpgsqlConnection connection = new(database);
        connection.Open();
        using NpgsqlCommand command = new(sql, connection);
        command.ExecuteNonQuery();
    }

    public string NewDatabase()
    {
        var name = $"cloud{Interlocked.Increment(ref _databases)}";
        var server = $"Host={_folder};Username=postgres;Database=";
        Execute(server + "postgres", $"CREATE DATABASE {name} STRATEGY FILE_COPY");
        return server + name;
    }

    /// <summary>Starts the server without protection against power cuts, which would take longer than the
    /// tests.</summary>
    public void Start() => RunAs(
        "pg_ctl", "-D", Data, "-w", "-l", Path.Combine(_folder, "log"), "-o",
        $"-k {_folder} -c listen_addresses= -c max_connections=400 -c shared_buffers=16MB " +
        "-c fsync=off -c full_page_writes=off -c autovacuum=off", "start");

    /// <summary>Kills the server. Unlike in a power cut, the system still writes its buffers to the disk.</summary>
    public void Kill() => RunAs("pg_ctl", "-D", Data, "-m", "immediate", "-w", "stop");

    private static string? Programs()
    {
        const string debian = "/usr/lib/postgresql";
        var folders = (Environment.GetEnvironmentVariable("PATH") ?? "").Split(Path.PathSeparator).ToList();
        if (Directory.Exists(debian))
            folders.AddRange(Directory.GetDirectories(debian).Select(static d => Path.Combine(d, "bin")));
        return OperatingSystem.IsWindows() ? null : folders.Find(static f => File.Exists(Path.Combine(f, "initdb")));
    }

    private void RunAs(string program, params string[] arguments)
    {
        var path = Path.Combine(_programs, program);
        if (Environment.UserName == "root")
            Run("setpriv", ["--reuid=postgres", "--regid=postgres", "--clear-groups", path, .. arguments]);
        else
            Run(path, arguments);
    }

    private void Run(string program, params string[] arguments)
    {
        ProcessStartInfo start = new(program, arguments) { WorkingDirectory = _folder, RedirectStandardOutput = true };
        // The started server inherits the output, so reading to its end would block.
        using var process = Process.Start(start)!;
        process.WaitForExit();
        if (process.ExitCode != 0)
        {
            throw new InvalidOperationException(
                $"{program} {string.Join(' ', arguments)} ended with {process.ExitCode}.");
        }
    }

    /// <summary>Stops all servers after the last test. At the end of the process, a slow computer would need longer
    /// than xUnit waits.</summary>
    public sealed class Cleanup : IDisposable
    {
        public void Dispose()
        {
            foreach (var server in Started)
            {
                server.Kill();
                Directory.Delete(server._folder, recursive: true);
            }
        }
    }
}
