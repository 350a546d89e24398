using Orvo.Remoting.Analytics;

namespace Ostra.Cloud.Attribution;

/// <summary>Starts the attribution service, and passes on the links that it reports.</summary>
public sealed class AttributionConnector : BasicObject
{
    /// <summary>Countries in which nothing may be sent before the learner has agreed.</summary>
    public static readonly IReadOnlyList<string> GDPR =
    [
        "AT", "BE", "BG", "CY", "CH", "CZ", "DE", "DK", "EE", "ES", "FI", "FR", "GB", "GR", "HR", "HU", "IE", "IS",
        "IT", "LI", "LT", "LU", "LV", "MT", "NL", "NO", "PL", "PT", "RO", "SE", "SI", "SK",
    ];

    /// <summary>Called with each link that the service reports.</summary>
    public static Action<string>? OnReceiveDeeplink
    {
        get => Stage.GetState<State>().DeeplinkHandler;
        set => Stage.GetState<State>().DeeplinkHandler = value;
    }

    /// <summary>Whether events may be sent without the learner's consent. False if the country is unknown.</summary>
    public static bool IsReportingAllowed(string? country) => !string.IsNullOrEmpty(country) && !GDPR.Contains(country);

    /// <summary>Starts the attribution service, with the consent that the learner's country requires.</summary>
    public Promise<IAnalyticsService> Begin(string developerKey, string appId, string? country)
    {
        try
        {
            Log.Message("AttributionConnector.Begin");
            var service = AttributionSdk.Instance;
            service.Initialise(developerKey, appId);
            service.IsDebugLogOn = CompilerDirectives.DEVELOPMENT_BUILD;
            service.CollectsTcfData = true;
            if (IsReportingAllowed(country))
                service.SetConsentOutsideGdpr();
            service.DeepLinkReceived += Receive;
            service.Start();
            return Promise<IAnalyticsService>.Resolved(new AttributionAnalytics());
        }
        catch (Exception error)
        {
            return Promise<IAnalyticsService>.Rejected(error);
        }
    }

    private static void Receive(IReadOnlyDictionary<string, string> parameters, string value)
    {
        LogOutput.Write(
            LogLevel.Message, string.Join('\n', parameters.Select(static pair => $"{pair.Key}: {pair.Value}")));
        OnReceiveDeeplink?.Invoke(value);
    }

    private sealed class State
    {
        public Action<string>? DeeplinkHandler { get; set; }
    }
}
