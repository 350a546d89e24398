namespace Backend;

/// <summary>A call that the cloud refused or could not answer. The code tells programs why, the message people: known
/// texts are shown in friendlier words.</summary>
public class CloudException(CloudError code, string message, Exception? cause = null)
    : Exception(message, cause), IMayBeOutage
{
    public CloudError Code => code;

    bool IMayBeOutage.IsOutage => code == CloudError.Network;
}

/// <summary>It can't be done yet. Whoever keeps what they have to say should come again with it.</summary>
internal sealed class LaterException(string message, Exception? reason = null)
    : CloudException(CloudError.Unknown, message, reason);
