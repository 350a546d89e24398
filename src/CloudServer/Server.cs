using System.IO.Pipelines;
using System.Net;
using System.Security.Cryptography;
using System.Text;
using Microsoft.AspNetCore.Connections;
using Microsoft.AspNetCore.Http.Features;
using Microsoft.AspNetCore.Server.Kestrel.Core;

namespace CloudServer;

/// <summary>Builds the web server: devices connect to it with a WebSocket, and send it their HTTP requests to the
/// cloud's hosts.</summary>
internal static class Server
{
    /// <summary>How many connections a computer may have. Lost ones still count for a while after the device has
    /// reconnected.</summary>
    private const int ConnectionsPerComputer = 3;

    /// <summary>The lowest limit of short connections, such as those of browsers, from one network address.</summary>
    private const int MinRequests = 100;

    private static readonly TimeSpan KeepAliveTimeout = TimeSpan.FromSeconds(20);

    public static WebApplication Build(string[] args, TimeProvider? time = null)
    {
        // Poll settings and certificates for changes: other programs may have used up inotify.
        Environment.SetEnvironmentVariable("DOTNET_USE_POLLING_FILE_WATCHER", "1");
        // Read the settings beside the program, not in the working directory.
        var builder = WebApplication.CreateBuilder(
            new WebApplicationOptions { Args = args, ContentRootPath = AppContext.BaseDirectory });
        // Don't log requests: they can contain secrets.
        builder.Logging.SetMinimumLevel(Microsoft.Extensions.Logging.LogLevel.Warning);
        var settings = builder.Configuration.GetSection("Cloud").Get<CloudSettings>() ?? new CloudSettings();
        // Behind a proxy, all connections come from its address, and it limits them itself.
        var isProxied = builder.Configuration.GetValue<bool>("ForwardedHeaders_Enabled");
        ConnectionLimit? shortConnections =
            isProxied ? null : new(Math.Max(MinRequests, settings.ComputersPerAddress));
        builder.WebHost.ConfigureKestrel(kestrel => SetLimits(kestrel, shortConnections));
        // The socket's thread reads no further ahead, since thousands of connections may send at once.
        builder.WebHost.UseSockets(static sockets => sockets.MaxReadBufferSize = 8 << 10);
        ConnectionLimit deviceLimit = new(ConnectionsPerComputer * settings.ComputersPerAddress);
        // Requests are small and soon answered, so little memory is enough.
        MemoryQuota requestMemory = new(128 << 10);
        CloudService service = new(settings, time ?? TimeProvider.System);
        BufferMonitor buffers = new();
        builder.Services.AddHostedService(_ => buffers);
        builder.Services.AddHostedService(_ => service);
        if (settings.Mail is { } mail)
        {
            builder.Services.AddHostedService(
                _ => new MailDelivery(settings.Outbox, mail, time ?? TimeProvider.System));
        }
        else
        {
            Log.Message($"[Mail] No mail server is set. Mails to learners stay in {settings.Outbox.Folder}");
        }

        var app = builder.Build();
        app.Use(static async (context, next) =>
        {
            var address = MemoryQuota.GetNetworkKey(context.Connection.RemoteIpAddress);
            await FairScheduling.YieldAsync(address);
            context.Features.Get<OpenConnection>()?.OnActivity();
            if (context.Features.Get<IHttpUpgradeFeature>() is { IsUpgradableRequest: true } upgrade)
                context.Features.Set<IHttpUpgradeFeature>(new FairScheduling.UpgradeFeature(upgrade, address));
            await next(context);
        });
        app.UseWebSockets(new()
        {
            KeepAliveInterval = KeepAliveTimeout, KeepAliveTimeout = KeepAliveTimeout,
            // Only web pages send an origin, and none has this one.
            AllowedOrigins = { "none" },
        });
        app.Use(RequireHttps);
        app.Map($"/{CloudProtocol.ConnectPath}", ServeDevice);
        app.Map($"/{CloudProtocol.WebPath}/{{host}}/{{**path}}", AnswerWebRequest);
        // The pages to which shared links and links in mails lead.
        app.MapGet($"/{CloudLinks.Shared}{{**route}}", LinkPage.WriteAsync);
        app.MapGet("/account/{**step}", LinkPage.WriteAsync);
        return app;

        async Task ServeDevice(HttpContext context)
        {
            if (service.Current is not { } cloud || !context.WebSockets.IsWebSocketRequest)
            {
                context.Response.StatusCode = service.Current is null
                    ? StatusCodes.Status503ServiceUnavailable
                    : StatusCodes.Status426UpgradeRequired;
                return;
            }

            context.Response.Headers[ProtocolVersion.Header] = ProtocolVersion.HeaderValue;
            var extensions = context.Request.Headers.SecWebSocketExtensions.ToString();
            using var socket = await context.WebSockets.AcceptWebSocketAsync(new WebSocketAcceptContext
            {
                // Compression that continues from one message to the next takes memory all the time. Of several offers,
                // the first would count.
                DangerousEnableCompression =
                    extensions.Contains("client_no_context_takeover") && !extensions.Contains(','),
                DisableServerContextTakeover = true,
            });
            using var end = CancellationTokenSource.CreateLinkedTokenSource(
                app.Lifetime.ApplicationStopping, cloud.DatabaseLostToken);
            Caller caller = new(settings.Outbox)
            {
                NetworkAddress = MemoryQuota.GetNetworkKey(context.Connection.RemoteIpAddress),
                IsOperator = IsOperator(context.Request, settings.OperatorKey),
            };
            // From now on, it counts as a device, not as a short connection.
            context.Features.Get<OpenConnection>()?.Dispose();
            using var openConnection = deviceLimit.Add(caller.NetworkAddress, socket.Abort);
            using DeviceConnection connection = new(socket, cloud, caller, service.CallMemory, buffers, openConnection);
            await connection.RunAsync(end.Token);
        }

        // Reads the route's values itself: as parameters, they would need code that is generated at each start.
        async Task AnswerWebRequest(HttpContext context)
        {
            var (host, path) = (context.GetRouteValue("host") as string, context.GetRouteValue("path") as string);
            try
            {
                if (service.Current is { } cloud)
                    await HostProxy.AnswerAsync(context, cloud, requestMemory, host!, path ?? "");
                else
                    context.Response.StatusCode = StatusCodes.Status503ServiceUnavailable;
            }
            catch (Exception error) when (error is OperationCanceledException or ConnectionResetException
                or Microsoft.AspNetCore.Http.BadHttpRequestException
                || error.GetBaseException() is ConnectionAbortedException)
            {
                // The connection was closed on one side, or the request came too slowly. Don't log it.
                context.Abort();
            }
        }
    }

    private static void SetLimits(KestrelServerOptions kestrel, ConnectionLimit? connectionLimit)
    {
        kestrel.ConfigureEndpointDefaults(listen =>
        {
            // Newer versions of HTTP allow a hundred simultaneous requests on one connection.
            listen.Protocols = HttpProtocols.Http1;
            if (connectionLimit is not null)
                LimitConnections(listen, connectionLimit);
        });
        kestrel.Limits.MaxRequestBodySize = HostProxy.MaxBodyLength;
        // An answer that nobody takes would stay in memory.
        kestrel.Limits.MinResponseDataRate = new(bytesPerSecond: 2 << 10, gracePeriod: TimeSpan.FromSeconds(30));
        // Each of thousands of connections may hold this buffer for an unfinished request.
        kestrel.Limits.MaxRequestBufferSize = HostProxy.MaxBodyLength;
    }

    /// <summary>Limits all connections from a network address, even those that send no request, and lets addresses take
    /// turns.</summary>
    private static void LimitConnections(ListenOptions listen, ConnectionLimit limit)
    {
        listen.Use(next => async connection =>
        {
            var address = MemoryQuota.GetNetworkKey((connection.RemoteEndPoint as IPEndPoint)?.Address);
            using var openConnection = limit.Add(
                address,
                () => connection.Abort(
                    new ConnectionAbortedException("The network address has too many connections.")));
            connection.Features.Set(openConnection);
            // Below TLS, whose handshakes need much processor time.
            FairStream input = new(connection.Transport.Input.AsStream(), address);
            connection.Transport = new DuplexPipe(PipeReader.Create(input), connection.Transport.Output);
            await next(connection);
        });
    }

    /// <summary>Refuses unencrypted requests, since they contain passwords and progress. Requests from this computer
    /// are allowed.</summary>
    private static Task RequireHttps(HttpContext context, RequestDelegate next)
    {
        if (context.Request.IsHttps || context.Connection.RemoteIpAddress is not { } address
            || IPAddress.IsLoopback(address))
        {
            return next(context);
        }

        context.Response.StatusCode = StatusCodes.Status403Forbidden;
        return context.Response.WriteAsync("Only https is answered here.");
    }

    private static bool IsOperator(HttpRequest request, string? key) =>
        key is { Length: > 0 } && CryptographicOperations.FixedTimeEquals(
            SHA256.HashData(Encoding.UTF8.GetBytes(key)),
            SHA256.HashData(Encoding.UTF8.GetBytes(request.Headers[CloudProtocol.OperatorHeader].ToString())));

    private sealed record DuplexPipe(PipeReader Input, PipeWriter Output) : IDuplexPipe;
}
