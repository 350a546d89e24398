namespace Modules.Init;

/// <summary>Starts the services in a scene that runs without a splash screen.</summary>
public sealed class ServiceManagerConfiguration : Behaviour
{
    public IReadOnlyList<ServicePluginObject> Services { get; init; } = [];

    public AppIdentityConfiguration AppIdentityConfiguration { get; init; }

    public static void AddRecipeFrom<T>(T instance) => ServiceManager.AddRecipe(new Func<T>(() => instance));

    protected override void WakeStep()
    {
        AddRecipeFrom<IAppIdentityConfiguration>(AppIdentityConfiguration);
        new ServicePluginHost(Services).Initialize();
        ServiceManager.Initialize();
    }
}
