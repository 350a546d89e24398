using System.Net;
using System.Security.Cryptography;
using System.Text;
using System.Threading.RateLimiting;
using Microsoft.AspNetCore.RateLimiting;

namespace CloudServer;

/// <summary>The program around the cloud: where devices connect, and where they ask what other hosts would
/// answer.</summary>
internal static class Server
{
    private static readonly TimeSpan Patience = TimeSpan.FromSeconds(20);

    public static WebApplication Build(string[] args, TimeProvider? time = null)
    {
        // Settings lie beside the program, wherever it was started.
        var builder = WebApplication.CreateBuilder(
            new WebApplicationOptions { Args = args, ContentRootPath = AppContext.BaseDirectory });
        // Requests can hold what only their sender should know.
        builder.Logging.SetMinimumLevel(Microsoft.Extensions.Logging.LogLevel.Warning);
        builder.WebHost.ConfigureKestrel(static kestrel =>
        {
            kestrel.Limits.MaxRequestBodySize = WebRelay.LargestBody;
            // For each of thousands of connections, whether or not it ever says the rest.
            kestrel.Limits.MaxRequestBufferSize = WebRelay.LargestBody;
        });
        builder.WebHost.UseSockets(static sockets => sockets.MaxReadBufferSize = WebRelay.LargestBody);
        var settings = builder.Configuration.GetSection("Cloud").Get<CloudSettings>() ?? new CloudSettings();
        // They are small and soon answered.
        Shares requests = new(128 << 10);
        HeldMemory memory = new();
        builder.Services.AddHostedService(_ => memory);
        builder.Services.AddRateLimiter(limits => LimitConnections(limits, settings.ComputersPerAddress));
        OpenCloud open = new(settings, time ?? TimeProvider.System);
        builder.Services.AddHostedService(_ => open);
        if (settings.Mail is { } mail)
            builder.Services.AddHostedService(
                _ => new MailDelivery(settings.Outbox, mail, time ?? TimeProvider.System));

        var app = builder.Build();
        app.UseWebSockets(new() { KeepAliveInterval = Patience, KeepAliveTimeout = Patience });
        app.Use(RequireHttps);
        app.UseRateLimiter();
        app.Map($"/{Frame.ConnectPath}", Connect).RequireRateLimiting(Frame.ConnectPath);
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
                Address = Shares.PlaceOf(context.Connection.RemoteIpAddress),
                IsOperator = IsOperator(context.Request, settings.OperatorKey),
            };
            using DeviceConnection connection = new(socket, cloud, caller, open.Calls, memory);
            await connection.RunAsync(end.Token);
        }

        // It looks up the parts of its route by itself: as parameters they would cost code that is made at each start.
        async Task Ask(HttpContext context)
        {
            var (host, path) = (context.GetRouteValue("host") as string, context.GetRouteValue("path") as string);
            if (open.Current is { } cloud)
                await WebRelay.AnswerAsync(context, cloud, requests, memory, host!, path ?? "");
            else
                context.Response.StatusCode = StatusCodes.Status503ServiceUnavailable;
        }
    }

    /// <summary>Each takes memory as long as it lasts. One that was cut off may still count while its device is back
    /// already.</summary>
    private static void LimitConnections(RateLimiterOptions limits, int computers)
    {
        limits.RejectionStatusCode = StatusCodes.Status429TooManyRequests;
        limits.OnRejected = static (refused, _) =>
        {
            // Otherwise whoever was refused would hold a connection all the same.
            refused.HttpContext.Response.Headers.Connection = "close";
            return ValueTask.CompletedTask;
        };
        limits.AddPolicy(Frame.ConnectPath, context => RateLimitPartition.GetConcurrencyLimiter(
            Shares.PlaceOf(context.Connection.RemoteIpAddress), _ => new() { PermitLimit = 3 * computers }));
    }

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
