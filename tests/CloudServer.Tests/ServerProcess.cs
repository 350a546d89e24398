using System.Diagnostics;
using System.Net.Sockets;
using Backend.Tests;

namespace CloudServer.Tests;

/// <summary>A server in a process of its own, which can be killed and started again.</summary>
internal sealed class ServerProcess : IDisposable
{
    private readonly OwnPort _port = new();
    private readonly string[] _settings;
    private Process? _process;

    public ServerProcess(string folder, params string[] settings)
    {
        _settings = ["--urls", Address, "--Cloud:Folder", folder, .. settings];
        Start();
    }

    public string Address => _port.Address;

    /// <summary>Starts the server, and returns once it accepts connections.</summary>
    public void Start()
    {
        var program = OperatingSystem.IsWindows() ? "CloudServer.exe" : "CloudServer";
        ProcessStartInfo start = new(Path.Combine(AppContext.BaseDirectory, program), _settings)
        {
            // The user of a server may have no home folder. Tiered compilation doesn't pay in such short runs, and the
            // tests share their memory.
            Environment =
            {
                ["DOTNET_TieredPGO"] = "0", ["DOTNET_TC_CallCountThreshold"] = "1000", ["DOTNET_GCgen0size"] = null,
                ["HOME"] = "/dev/null", ["XDG_DATA_HOME"] = null,
            },
        };
        _process = Process.Start(start)!;
        while (!_process.HasExited)
        {
            try
            {
                using TcpClient client = new("127.0.0.1", _port.Number);
                return;
            }
            catch (SocketException)
            {
                Thread.Sleep(10);
            }
        }
    }

    public void Kill()
    {
        _process?.Kill();
        _process?.WaitForExit();
        _process?.Dispose();
        _process = null;
    }

    public void Dispose()
    {
        Kill();
        _port.Dispose();
    }
}
