using System.Globalization;
using Modules.Geo;
using Modules.Init;

namespace Ostra.Cloud.Attribution;

/// <summary>The settings of the attribution service.</summary>
public interface IAttributionConfiguration
{
    string DeveloperKey { get; }

    string AppId { get; }
}

/// <summary>Gives the device's id at the attribution service.</summary>
public sealed class AttributionServiceIdProvider : IAttributionServiceIdProvider
{
    public string ServiceId => AttributionSdk.Instance.DeviceId;
}

/// <summary>Registers the attribution service, which finds out which campaigns bring learners.</summary>
public sealed class AttributionService : ServicePluginObject, IAttributionConfiguration
{
    /// <summary>The code that the system reports if the user has chosen no region.</summary>
    private const string NoRegion = "IV";

    /// <summary>The service's key for this application.</summary>
    public string DeveloperKey { get; init; } = "";

    /// <summary>The application's id in Apple's store.</summary>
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

    /// <summary>Finds the country that decides about consent, which is the one whose songs are offered. Returns null if
    /// it is unknown, or if the system's region requires consent.</summary>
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
            Log.Warning("[Attribution] The learner's country can't be determined: " + error.Message);
            return null;
        }
    }
}
