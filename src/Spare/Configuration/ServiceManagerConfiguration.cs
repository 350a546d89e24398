namespace Modules.Init;

/// <summary>Starts the services of a scene that runs on its own, without a splash before it.</summary>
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
