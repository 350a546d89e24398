using Modules.Init;

namespace Modules.Deeplinks;

/// <summary>Provides the URL with which the app was opened, or null.</summary>
public interface ILaunchUrlProvider
{
    Task<string?> GetLaunchUrl();
}

/// <summary>Provides the route of the link that has started the app, for links that sign in.</summary>
public sealed class LaunchUrlProvider : ILaunchUrlProvider
{
    public static void CreateRecipe() =>
        ServiceManager.AddRecipe(new Func<ILaunchUrlProvider>(static () => new LaunchUrlProvider()));

    public async Task<string?> GetLaunchUrl() => await (await ServiceManager.Get<Deeplinks>()).LaunchUrl;
}
