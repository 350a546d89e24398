using Modules.Init;

namespace Modules.Deeplinks;

/// The address that the application was opened with.
public interface ILaunchUrlProvider
{
    Task<string?> GetLaunchUrl();
}

/// The route of the link that has started the application, for a sign-in that comes with it.
public sealed class LaunchUrlProvider : ILaunchUrlProvider
{
    public static void CreateRecipe() =>
        ServiceManager.AddRecipe(new Func<ILaunchUrlProvider>(static () => new LaunchUrlProvider()));

    public async Task<string?> GetLaunchUrl() => await (await ServiceManager.Get<Deeplinks>()).LaunchUrl;
}
