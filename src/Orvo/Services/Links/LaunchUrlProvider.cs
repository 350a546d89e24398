using Modules.Init;

namespace Modules.Deeplinks;

/// <summary>The address that the application was opened with.</summary>
public interface ILaunchUrlProvider
{
    Task<string?> GetLaunchUrl();
}

/// <summary>The route of the link that has started the application, for a sign-in that comes with it.</summary>
public sealed class LaunchUrlProvider : ILaunchUrlProvider
{
    public static void CreateRecipe() =>
        ServiceManager.AddRecipe(new Func<ILaunchUrlProvider>(static () => new LaunchUrlProvider()));

    public async Task<string?> GetLaunchUrl() => await (await ServiceManager.Get<Deeplinks>()).LaunchUrl;
}
