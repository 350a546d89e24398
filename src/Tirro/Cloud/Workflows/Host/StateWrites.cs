using Backend;

namespace Ostra.Cloud.Firebase;

/// <summary>Writes to a learner's state that nobody waits for.</summary>
internal static class StateWrites
{
    /// <summary>Whoever wanted the change may have logged out when it fails, so nobody else would hear of
    /// that.</summary>
    /// <param name="failure">What the log says then.</param>
    public static async Task LogFailure(this Task change, string failure)
    {
        try
        {
            await change.ConfigureAwait(false);
        }
        catch (Exception error)
        {
            // Another device has stored something meanwhile.
            if (error is not CloudException { Code: CloudError.Aborted })
                Log.Warning($"[track] {failure} due to {error.Message}");
        }
    }
}
