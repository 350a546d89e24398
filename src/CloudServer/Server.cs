using System.Net;
using System.Security.Cryptography;
using System.Text;
using Microsoft.AspNetCore.Connections;
using Microsoft.AspNetCore.Http.Features;
using Microsoft.AspNetCore.Server.Kestrel.Core;

namespace CloudServer;

/// <summary>The program around the cloud: where devices connect, and where they ask what other hosts would
/// answer.</summary>
internal static class Server
{
    /// <summary>One that was cut off may still count while its device is back already.</summary>
    private const int ConnectionsOfComputer = 3;

    /// <summary>Connections for anything but a device, such as a browser's. They are soon over.</summary>
    private const int FewestRequests = 100;

    private static readonly TimeSpan Patience = TimeSpan.FromSeconds(20);

    public static WebApplication Build(string[] args, TimeProvider? time = null)
    {
        // Settings lie beside the program, wherever it was started.
        var builder = WebApplication.CreateBuilder(
            new WebApplicationOptions { Args = args, ContentRootPath = AppContext.BaseDirectory });
        // Requests can hold what only their sender should know.
        builder.Logging.SetMinimumLevel(Microsoft.Extensions.Logging.LogLevel.Warning);
        var settings = builder.Configuration.GetSection("Cloud").Get<CloudSettings>() ?? new CloudSettings();
        // Behind a proxy all come from there, and it looks after them.
        var isProxied = builder.Configuration.GetValue<bool>("ForwardedHeaders_Enabled");
        builder.WebHost.ConfigureKestrel(kestrel =>
        {
            OpenConnections all = new(Math.Max(FewestRequests, settings.ComputersPerAddress));
            kestrel.ConfigureEndpointDefaults(listen =>
            {
                // Newer ones let a single connection say a hundred things at once.
                listen.Protocols = HttpProtocols.Http1;
                if (!isProxied)
                    LimitConnections(listen, all);
            });
            kestrel.Limits.MaxRequestBodySize = WebRelay.LargestBody;
            // For each of thousands of connections, whether or not it ever says the rest.
            kestrel.Limits.MaxRequestBufferSize = WebRelay.LargestBody;
        });
        builder.WebHost.UseSockets(static sockets => sockets.MaxReadBufferSize = WebRelay.LargestBody);
        OpenConnections devices = new(ConnectionsOfComputer * settings.ComputersPerAddress);
        // They are small and soon answered.
        MemoryQuota requests = new(128 << 10);
        OpenCloud open = new(settings, time ?? TimeProvider.System);
        ConnectionBuffers memory = new();
        builder.Services.AddHostedService(_ => memory);
        builder.Services.AddHostedService(_ => open);
        if (settings.Mail is { } mail)
            builder.Services.AddHostedService(
                _ => new MailDelivery(settings.Outbox, mail, time ?? TimeProvider.System));

        var app = builder.Build();
        app.Use(static async (context, next) =>
        {
            await Fairness.LetOthersGo();
            context.Features.Get<OpenConnection>()?.Hear();
            if (context.Features.Get<IHttpUpgradeFeature>() is { IsUpgradableRequest: true } upgrade)
                context.Features.Set<IHttpUpgradeFeature>(new Fairness.Upgrade(upgrade));
            await next(context);
        });
        app.UseWebSockets(new() { KeepAliveInterval = Patience, KeepAliveTimeout = Patience });
        app.Use(RequireHttps);
        app.Map($"/{Frame.ConnectPath}", Connect);
        app.Map($"/{Frame.WebPath}/{{host}}/{{**path}}", Ask);
        // Where links that are shared or stand in mails lead to.
        app.MapGet($"/{CloudLinks.Shared}{{**route}}", LinkPage.ShowAsync);
        app.MapGet("/account/{**step}", LinkPage.ShowAsync);
        return app;

        async Task Connect(HttpContext context)
        {
            if (open.Current is not { } cloud || !context.WebSockets.IsWebSocketRequest)
            {
                context.Response.StatusCode = open.Current is null
                    ? StatusCodes.Status503ServiceUnavailable
                    : StatusCodes.Status426UpgradeRequired;
                return;
            }

            context.Response.Headers[Understanding.Header] = Understanding.Told;
            var packing = context.Request.Headers.SecWebSocketExtensions.ToString();
            using var socket = await context.WebSockets.AcceptWebSocketAsync(new WebSocketAcceptContext
            {
                // Whoever wants to go on packing where the last message ended takes memory all the time. Of several
                // offers the first would count.
                DangerousEnableCompression =
                    packing.Contains("client_no_context_takeover") && !packing.Contains(','),
                DisableServerContextTakeover = true,
            });
            using var end = CancellationTokenSource.CreateLinkedTokenSource(
                app.Lifetime.ApplicationStopping, cloud.Ended);
            Caller caller = new(settings.Outbox)
            {
                Address = MemoryQuota.PlaceOf(context.Connection.RemoteIpAddress),
                IsOperator = IsOperator(context.Request, settings.OperatorKey),
            };
            // From now on it counts as a device.
            context.Features.Get<OpenConnection>()?.Dispose();
            using var place = devices.Add(caller.Address, socket.Abort);
            using DeviceConnection connection = new(socket, cloud, caller, open.Calls, memory, place);
            await connection.RunAsync(end.Token);
        }

        // It looks up the parts of its route by itself: as parameters they would cost code that is made at each start.
        async Task Ask(HttpContext context)
        {
            var (host, path) = (context.GetRouteValue("host") as string, context.GetRouteValue("path") as string);
            try
            {
                if (open.Current is { } cloud)
                    await WebRelay.AnswerAsync(context, cloud, requests, memory, host!, path ?? "");
                else
                    context.Response.StatusCode = StatusCodes.Status503ServiceUnavailable;
            }
            catch (Exception error) when (error is OperationCanceledException or ConnectionResetException
                || error.GetBaseException() is ConnectionAbortedException)
            {
                // It was broken off, here or there. Anything else fills the log.
                context.Abort();
            }
        }
    }

    /// <summary>Whether or not they ever ask for something.</summary>
    private static void LimitConnections(ListenOptions listen, OpenConnections all) => listen.Use(next => async one =>
    {
        using var open = all.Add(
            MemoryQuota.PlaceOf((one.RemoteEndPoint as IPEndPoint)?.Address),
            () => one.Abort(new ConnectionAbortedException("Others there need the room.")));
        one.Features.Set(open);
        await next(one);
    });

    /// <summary>Passwords and progress go this way. Nobody listens in on what stays within this computer.</summary>
    private static Task RequireHttps(HttpContext context, RequestDelegate next)
    {
        if (context.Request.IsHttps || context.Connection.RemoteIpAddress is not { } from || IPAddress.IsLoopback(from))
            return next(context);
        context.Response.StatusCode = StatusCodes.Status403Forbidden;
        return context.Response.WriteAsync("Only https is answered here.");
    }

    private static bool IsOperator(HttpRequest request, string? key) =>
        key is { Length: > 0 } && CryptographicOperations.FixedTimeEquals(
            SHA256.HashData(Encoding.UTF8.GetBytes(key)),
            SHA256.HashData(Encoding.UTF8.GetBytes(request.Headers[Frame.OperatorHeader].ToString())));
}
