namespace Modules.Init;

/// <summary>Nobody is signed in. Stands in where there is no cloud to sign in to.</summary>
public sealed class DummyAuthenticatedUser : ServicePluginObject, IAuthenticatedUser
{
    public IUserIdentity? Value => null;

    public Action<IUserIdentity?>? OnValueChanged { get; set; }

    public Task SetDisplayNameAsync(string newName) => Task.CompletedTask;

    public override void Initialize() => ServiceManager.AddRecipe(new Func<IAuthenticatedUser>(() => this));
}
