using Modules.Init;
using Ostra.Cloud.Firebase;

namespace Modules.Deeplinks;

/// The route of the link that has started the application, for a sign-in that comes with it.
public sealed class LaunchUrlProvider : ILaunchUrlProvider
{
    public static void CreateRecipe() =>
        ServiceManager.AddRecipe(new Func<ILaunchUrlProvider>(static () => new LaunchUrlProvider()));

    public async Task<string?> GetLaunchUrl() => await (await ServiceManager.Get<Deeplinks>()).LaunchUrl;
}
