using System.IO.Pipes;
using System.Security.Cryptography;
using System.Text;

namespace Engine;

/// The one copy of the program that runs on a data folder. A second start hands it the link that it was given, and ends.
public sealed class RunningCopy : IDisposable
{
    private const int LongestLink = 8192;

    private readonly FileStream _claim;
    private readonly string _pipe;
    private readonly CancellationTokenSource _end = new();

    private RunningCopy(FileStream claim, string pipe, Action<string> linkArrived)
    {
        (_claim, _pipe) = (claim, pipe);
        Task.Run(() => Listen(linkArrived));
    }

    /// None if another copy runs on this folder; it has the link now, and shows itself.
    /// <param name="linkArrived">Called on a pool thread; the link is empty if the second start had none.</param>
    public static RunningCopy? Claim(string folder, string link, Action<string> linkArrived)
    {
        folder = Path.GetFullPath(folder);
        var pipe = "stage-" + Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(folder)))[..16];
        Directory.CreateDirectory(folder);
        try
        {
            // The system lets go of it however the process ends.
            FileStream claim = new(Path.Combine(folder, "running"), FileMode.OpenOrCreate, FileAccess.Write, FileShare.None);
            return new(claim, pipe, linkArrived);
        }
        catch (IOException)
        {
            HandOver(pipe, link);
            return null;
        }
    }

    public void Dispose()
    {
        _end.Cancel();
        _claim.Dispose();
    }

    private static void HandOver(string pipe, string link)
    {
        try
        {
            using NamedPipeClientStream stream = new(".", pipe, PipeDirection.Out, PipeOptions.CurrentUserOnly);
            stream.Connect(2000);
            stream.Write(Encoding.UTF8.GetBytes(link));
        }
        catch (Exception error) when (error is IOException or TimeoutException or UnauthorizedAccessException)
        {
            Log.Warning($"[Host] The running copy can't be reached: {error.Message}");
        }
    }

    private async Task Listen(Action<string> linkArrived)
    {
        var buffer = new byte[LongestLink];
        while (!_end.IsCancellationRequested)
            try
            {
                await using NamedPipeServerStream stream = new(
                    _pipe, PipeDirection.In, 1, PipeTransmissionMode.Byte,
                    PipeOptions.Asynchronous | PipeOptions.CurrentUserOnly);
                await stream.WaitForConnectionAsync(_end.Token);
                var length = await stream.ReadAtLeastAsync(buffer, buffer.Length, throwOnEndOfStream: false, _end.Token);
                linkArrived(Encoding.UTF8.GetString(buffer, 0, length));
            }
            catch (OperationCanceledException)
            {
                return;
            }
            catch (IOException error)
            {
                Log.Warning($"[Host] A link got lost: {error.Message}");
                await Task.Delay(200);
            }
    }
}
