using System.Net;

namespace Orvo.Core;

/// <summary>An exception that can mean that a server is out of reach.</summary>
public interface IPossibleOutage
{
    bool IsOutage { get; }
}

/// <summary>Distinguishes servers that are out of reach from faults of the program.</summary>
public static class Outage
{
    public static bool IsCauseOf(Exception? error) => error switch
    {
        null => false,
        IPossibleOutage { IsOutage: true } or OperationCanceledException { InnerException: TimeoutException } => true,
        HttpRequestException
        {
            HttpRequestError: HttpRequestError.ConnectionError or HttpRequestError.NameResolutionError,
        } => true,
        HttpRequestException
        {
            StatusCode: HttpStatusCode.BadGateway or HttpStatusCode.ServiceUnavailable or HttpStatusCode.GatewayTimeout,
        } => true,
        _ => IsCauseOf(error.InnerException),
    };
}
