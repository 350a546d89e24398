using Backend;
using Modules.Deeplinks;
using Modules.Geo;
using Tirro.Model;
using UI.Routing;

namespace Tirro.Shell;

/// <summary>Registers what each start needs: the services that know how often the learner has started the application,
/// from which country and by which link, and the components that open links.</summary>
internal static class StartFeature
{
    public static Feature Entry { get; } = new()
    {
        RegisterServices = static () =>
        {
            TirroUsageModel.Initialize(
                static () => (
                    TirroLogic.Instance
                        ?? throw new InvalidOperationException("The main scene is not there yet.")).Sync.ModelSyncReady,
                static () => CoreModelLocator.CoreModel.CursorUsageData());
            Geo.CreateRecipe();
            Deeplinks.CreateRecipe();
            LaunchUrlProvider.CreateRecipe();
            new DeeplinksConfig(CloudHosts.Links, [new(CloudLinks.Scheme)]).CreateRecipe();
        },
        PersistentObjects =
        [
            static () => new("Links") { new TirroDynamicLinkHandler(), new TirroPushMessageLinkHandler() },
        ],
    };
}
