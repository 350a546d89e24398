using CloudServer;
using LogLevel = Orvo.Core.LogLevel;

// The cloud for learners with more than one computer. README.md tells how to run it for a school.
LogOutput.SetStackTraces(LogLevel.Warning, on: false);
LogOutput.SetStackTraces(LogLevel.Error, on: false);
LogOutput.LineWritten += static line =>
    Console.Error.WriteLine($"{DateTime.Now:s} {line.Level}: {line.Text.TrimEnd()}");
// Handle received data on the socket's thread: a stranger who keeps the thread pool busy can't delay it then.
Environment.SetEnvironmentVariable("DOTNET_SYSTEM_NET_SOCKETS_INLINE_COMPLETIONS", "1");
var server = Server.Build(args);
server.Lifetime.ApplicationStarted.Register(
    () => Log.Message($"[Server] Devices can connect to {string.Join(" and ", server.Urls)}"));
server.Run();
