using Orvo.Core.Extensions;

namespace Orvo.Core;

/// The forms in which a device remembers who uses it.
public static class UserIdentityConnector
{
    /// What may be read by anybody who has the device.
    public sealed record PublicUserIdentity(string? email = null, long timestamp = 0, int version = 0)
    {
        public override string ToString() => $"[PublicUserIdentity email={email}, timestamp={timestamp}, version={version}]";
    }

    /// What signs the device in again. The time is in ticks of universal time.
    public sealed record PrivateUserIdentity(string? uid = null, string? password = null, long timestamp = 0, int version = 0)
    {
        public override string ToString() =>
            $"[PrivateUserIdentity uid={uid}, password=***, timestamp={new DateTime(timestamp).ToStandardizedString()}, version={version}]";
    }
}
