/*
 * Sends events, user properties and the user's id to an EventRecorder. Track redacts and converts
 * an event's own parameters, adds facts about the device, and then the common parameters, which
 * SetSuperParameter has already redacted and stored. Properties pass through SetUserProperty,
 * which checks them before they reach the recorder; OnUserIdentityChanged and UpdateTimeZone
 * compare with the last value kept here and send only a different one. Track, SetUserProperty and
 * OnUserIdentityChanged run inside LogExceptions, so a failure there ends up in the log and the
 * caller goes on.
 */
using System.Globalization;
using Backend;
using Orvo.Core.Extensions;
using Orvo.Core.User;
using Orvo.Remoting.Analytics;

namespace Ostra.Cloud.Firebase;

/// <summary>Sends events and the learner's properties to the cloud's records, with some facts about the
/// device.</summary>
public sealed class FirebaseAnalytics(EventRecorder records) : BasicObject, IAnalyticsService, IFirstLaunchAnalytics
{
    public const int MaximumParameterValueLength = 100;

    /// <summary>
    /// A longer value is reported in the log but still sent, whereas a name that breaks its own
    /// limit stops the property.
    /// </summary>
    private const int MaxPropertyLength = 36;
    private const int MaxPropertyNameLength = 24;

    /// <summary>Events that are recorded later than this carry the time at which they happened.</summary>
    private static readonly TimeSpan MaxEventDelay = TimeSpan.FromMilliseconds(300);
    private static readonly string[] ReservedPrefixes = ["firebase_", "google_", "ga_"];

    /// <summary>Parameters that are added to every event.</summary>
    private readonly Dictionary<string, object?> _superParameters = [];
    private string _commonUserId = "";
    private TimeZoneInfo? _currentTimeZone;

    /// <summary>The device's id at the attribution service.</summary>
    public string? AppsFlyerId { get; set; }

    private static DateTime Now => Stage.Running.Clock.UtcNow.UtcDateTime;

    /// <summary>Records an event before the service has started, with no parameters but its own.</summary>
    public static void LogEventDirectly(EventRecorder records, string name, Dictionary<string, object?> parameters) =>
        records.LogEvent(name, parameters.Select(static p => new KeyValuePair<string, object?>(
            p.Key, p.Value is int or long or float or double ? p.Value : ToText(p.Value))));

    public void Track(string name, Dictionary<string, object?> parameters, DateTime timestamp) => LogExceptions(() =>
    {
        // Comes before the event is recorded, so that the property is already set for it. An error
        // in setting it is caught inside SetUserProperty and doesn't stop the event.
        UpdateTimeZone();
        // Redaction needs to see the raw values, since the conversion afterwards turns them to
        // text and cuts long ones.
        List<KeyValuePair<string, object?>> sent = [.. PrivacyFilter.Redact(parameters).Select(ToFirebaseParameter)];
        var size = Stage.Running.Surface.Size;
        sent.Add(new("apps_flyer_id", AppsFlyerId ?? ""));
        // An event may bring its own value.
        if (!parameters.ContainsKey("device_orientation"))
            sent.Add(new("device_orientation", size.Y >= size.X ? "portrait" : "landscape"));
        sent.Add(new("running_time", Stage.Running.Clock.Time));
        // An event 200 ms old goes without a timestamp, one 2 s old carries its own.
        // ToUniversalTime takes a time of unspecified kind as local time.
        if (Now - timestamp.ToUniversalTime() > MaxEventDelay)
            sent.Add(new("timestamp", timestamp.ToStandardizedString()));
        records.LogEvent(name, sent.Concat(_superParameters.Select(ToFirebaseParameter)));
    });

    public void View(string name, DateTime timestamp) => Track("view", new() { ["view_name"] = name }, timestamp);

    public void Subview(string name, DateTime timestamp) =>
        Track("subview", new() { ["subview_name"] = name }, timestamp);

    public void SetSuperParameter(string name, object? value, DateTime timestamp) =>
        _superParameters[name] = PrivacyFilter.RedactValue(value);

    public void SetProperty(string name, object? value, DateTime timestamp) =>
        SetUserProperty(name, PrivacyFilter.RedactValue(value));

    public void SetFirstLaunch(string name, string value) => SetProperty(name, value, Now);

    public void SetUserProperty(string name, object? value) => LogExceptions(() =>
    {
        if (value is null)
            throw new ArgumentNullException(nameof(value), $"The property {name} has no value.");
        var text = ToText(value);
        if (text.Length > MaxPropertyLength)
            Log.Error($"FirebaseAnalytics.SetUserProperty value is too long: {text.Length}, {value}");
        // Accepted are 1 to 24 letters, digits or underscores that begin with a letter: "timezone"
        // passes, "2nd" and "ga_source" are refused. The exception gets no further than the log,
        // through LogExceptions.
        if (name.Length is 0 or > MaxPropertyNameLength || !char.IsLetter(name[0])
            || !name.All(static c => char.IsLetterOrDigit(c) || c == '_')
            || ReservedPrefixes.Any(p => name.StartsWith(p, StringComparison.Ordinal)))
        {
            throw new ArgumentException($"\"{name}\" is no name for a property.", nameof(name));
        }

        records.SetProperty(name, text);
    });

    public void OnUserIdentityChanged(IUserIdentity? identity) => LogExceptions(() =>
    {
        var id = identity?.CommonUserId ?? "";
        if (id == _commonUserId)
            return;
        _commonUserId = id;
        SetUserProperty("common_user_id", id);
        records.SetUserId(id);
    });

    /// <summary>
    /// Reduces each value to a number or a text. A text of 130 characters is cut at index 30 and
    /// keeps its last 100; for a shorter one Math.Max prevents a negative index, and it stays
    /// whole.
    /// </summary>
    private static KeyValuePair<string, object?> ToFirebaseParameter(KeyValuePair<string, object?> parameter) => new(
        parameter.Key, parameter.Value switch
        {
            null => "",
            // Of a long text the end is kept.
            string text => text[Math.Max(0, text.Length - MaximumParameterValueLength)..],
            bool flag => flag ? 1 : 0,
            int or long or float or double => parameter.Value,
            DateTime date => date.ToStandardizedString(),
            var other => ToText(other),
        });

    /// <summary>
    /// The invariant culture writes 1.5 with a point whatever the device's language, so that the
    /// records stay comparable.
    /// </summary>
    private static string ToText(object? value) => Convert.ToString(value, CultureInfo.InvariantCulture) ?? "";

    private static void LogExceptions(Action action)
    {
        try
        {
            action();
        }
        catch (Exception error)
        {
            Log.Error(error.ToString());
        }
    }

    private void UpdateTimeZone()
    {
        var zone = Stage.Running.Clock.Zone;
        if (zone.Equals(_currentTimeZone))
            return;
        _currentTimeZone = zone;
        SetUserProperty("timezone", zone.StandardName);
    }
}
