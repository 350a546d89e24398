using System.Globalization;
using Modules.Geo;
using Modules.Init;

namespace Ostra.Cloud.Attribution;

public interface IAttributionConfiguration
{
    string DeveloperKey { get; }

    string AppId { get; }
}

public sealed class AttributionServiceIdProvider : IAttributionServiceIdProvider
{
    public string ServiceId => AttributionSdk.Instance.DeviceId;
}

/// <summary>Lets an attribution service learn which campaigns bring learners, as far as they agree.</summary>
public sealed class AttributionService : ServicePluginObject, IAttributionConfiguration
{
    /// <summary>What the system tells of a user who has chosen no country.</summary>
    private const string NoRegion = "IV";

    /// <summary>The service's key for this application.</summary>
    public string DeveloperKey { get; init; } = "";

    public string AppleId { get; private set; } = "";

    public string AppId => Stage.Running.Host.Program.Id;

    public override void Initialize()
    {
        ServiceManager.AddRecipe(new Func<Task<IAttributionConfiguration>>(async () =>
        {
            var identity = await ServiceManager.DependOn<IAppIdentityConfiguration>(typeof(IAttributionConfiguration));
            AppleId = identity.AppleId;
            return this;
        }));
        ServiceManager.AddRecipe(Connect);
        ServiceManager.AddRecipe(new Func<Task<IAttributionServiceIdProvider>>(static async () =>
        {
            await ServiceManager.DependOn<AttributionAnalytics>(typeof(IAttributionServiceIdProvider));
            return new AttributionServiceIdProvider();
        }));
    }

    private static async Task<AttributionAnalytics> Connect()
    {
        var configuration = await ServiceManager.DependOn<IAttributionConfiguration>(typeof(AttributionConnector));
        var service = await new AttributionConnector().Begin(
            configuration.DeveloperKey, configuration.AppId, await FindCountry());
        return (AttributionAnalytics)service;
    }

    /// <summary>The country whose songs are offered may stand in for the learner's own; then the system's region
    /// decides.</summary>
    internal static async Task<string?> FindCountry()
    {
        var region = RegionInfo.CurrentRegion.TwoLetterISORegionName;
        if (region == NoRegion || !AttributionConnector.IsReportingAllowed(region))
            return null;
        try
        {
            return await Geo.GetCountryAsync(typeof(AttributionConnector));
        }
        catch (Exception error)
        {
            Log.Warning("[Attribution] Nobody knows the country: " + error.Message);
            return null;
        }
    }
}
