using Backend;

namespace Ostra.Cloud.Firebase;

/// <summary>Handles failures of writes to the workflows' state.</summary>
internal static class StateWriteExtensions
{
    /// <summary>Logs the error of a write whose result isn't awaited.</summary>
    /// <param name="failure">The beginning of the log line.</param>
    public static async Task LogFailure(this Task change, string failure)
    {
        try
        {
            await change.ConfigureAwait(false);
        }
        catch (Exception error)
        {
            // Expected if another device has stored a state meanwhile.
            if (error is not CloudException { Code: CloudError.Aborted })
                Log.Warning($"[track] {failure} due to {error.Message}");
        }
    }
}
