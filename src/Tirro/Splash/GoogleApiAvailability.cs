/*
 * Logs a status and throws for any but two accepted values; as the status is constantly Undefined,
 * a call only writes its two messages.
 */
namespace Modules.Splash;

/// <summary>Checks services that some platforms need at the start. A desktop has none, so the check always
/// succeeds.</summary>
public static class GoogleApiAvailability
{
    public enum GoogleApiAvailabilityResult
    {
        Undefined = -1,
        Available = 0,
        Missing = 1,
        NeedsUpdate = 2,
        Disabled = 3,
        Invalid = 9,
        Updating = 18,
    }

    public static int IsPlayServicesAvailable() => (int)GoogleApiAvailabilityResult.Undefined;

    public static void AssertAvailability()
    {
        LogOutput.Write(LogLevel.Message, "[Google] Checking API Availability");
        // A number without a member survives the cast, is logged as a number and then rejected
        // below.
        var result = (GoogleApiAvailabilityResult)IsPlayServicesAvailable();
        LogOutput.Write(LogLevel.Message, "[Google] API " + result);
        // Undefined must pass, or each call would throw.
        if (result is not (GoogleApiAvailabilityResult.Undefined or GoogleApiAvailabilityResult.Available))
            throw new GoogleApiException(result);
    }

    public sealed class GoogleApiException(GoogleApiAvailabilityResult result) : Exception($"Google API {result}");
}
