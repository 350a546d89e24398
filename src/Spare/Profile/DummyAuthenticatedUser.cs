namespace Modules.Init;

/// <summary>Provides no user, for programs without a cloud to sign in to.</summary>
public sealed class DummyAuthenticatedUser : ServicePluginObject, IAuthenticatedUser
{
    public IUserIdentity? Value => null;

    public Action<IUserIdentity?>? OnValueChanged { get; set; }

    public Task SetDisplayNameAsync(string newName) => Task.CompletedTask;

    public override void Initialize() => ServiceManager.AddRecipe(new Func<IAuthenticatedUser>(() => this));
}
