/*
 * Forwards selected analytics events and the current user's id to the attribution SDK. Track
 * filters by name, redacts the parameters and turns them into text, while identity changes go
 * through an asynchronous update that only the latest change may finish. The other members of the
 * interface deliberately do nothing here.
 */
using System.Globalization;
using Modules.Init;
using Orvo.Remoting.Analytics;

namespace Ostra.Cloud.Attribution;

/// <summary>Sends the learner's id and events with the prefix "af_" to the attribution service.</summary>
public sealed class AttributionAnalytics : BasicObject, IAnalyticsService
{
    private const string Prefix = "af_";

    /// <summary>
    /// Counts identity changes, so that an update can tell after waiting whether a newer one has
    /// begun.
    /// </summary>
    private int _identityChanges;

    public void Track(string name, Dictionary<string, object?> parameters, DateTime timestamp)
    {
        if (!name.StartsWith(Prefix, StringComparison.Ordinal))
            return;
        // A failure in redaction, conversion or the SDK is logged here and doesn't reach the
        // caller.
        try
        {
            // Redacts first, so that a value which redaction turns into null is dropped as well.
            var nonNullParameters = PrivacyFilter.Redact(parameters).Where(static pair => pair.Value is not null);
            AttributionSdk.Instance.SendEvent(name, nonNullParameters.ToDictionary(
                static pair => pair.Key,
                static pair => Convert.ToString(pair.Value, CultureInfo.InvariantCulture) ?? ""));
        }
        catch (Exception error)
        {
            Log.Error(error);
        }
    }

    public void View(string name, DateTime timestamp) { }

    public void Subview(string name, DateTime timestamp) { }

    public void SetSuperParameter(string name, object? value, DateTime timestamp) { }

    public void SetProperty(string name, object? value, DateTime timestamp) { }

    public void OnUserIdentityChanged(IUserIdentity? identity) => UpdateCustomerId(identity?.CommonUserId).LogErrors();

    /// <summary>Sends the learner's id, or that of the installation if they have none yet. Sends nothing if another
    /// learner has signed in meanwhile.</summary>
    private async Task UpdateCustomerId(string? commonUserId)
    {
        var change = ++_identityChanges;
        var id = string.IsNullOrEmpty(commonUserId)
            ? "pid_"
                + (await ServiceManager.DependOn<IFirebaseServiceIdProvider>(typeof(AttributionAnalytics))).ServiceId
            : "cid_" + commonUserId;
        // Example: a sign-out takes number 1 and waits for the installation's id; a sign-in takes
        // 2 and sends its "cid_" id. When the first resumes, 1 differs from 2 and it stops, or it
        // would overwrite the newer id.
        if (change != _identityChanges)
            return;
        Log.Message("[Attribution] The user is now " + id);
        AttributionSdk.Instance.SetCustomerUserId(id);
    }
}
