namespace Modules.Init;

using Orvo.Core;

/// <summary>Whoever is signed in; nobody in between.</summary>
public interface IAuthenticatedUser : IObservable<IUserIdentity?>
{
    Task SetDisplayNameAsync(string newName);
}
