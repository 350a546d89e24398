namespace Backend;

/// <summary>Thrown if the cloud refuses a call or can't answer it. The page that shows the error replaces known
/// messages with friendlier ones.</summary>
public class CloudException(CloudError code, string message, Exception? cause = null)
    : Exception(message, cause), IPossibleOutage
{
    public CloudError Code => code;

    bool IPossibleOutage.IsOutage => code == CloudError.Network;

    internal static CloudException CreateNetworkError() => new(CloudError.Network, "A network error has occurred.");
}

/// <summary>Thrown if a call can't be carried out now. A device that has saved the call should repeat it.</summary>
internal sealed class RetryLaterException(string message, Exception? reason = null)
    : CloudException(CloudError.Unknown, message, reason);
