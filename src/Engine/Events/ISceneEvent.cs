namespace Engine;

/// <summary>An event with any arguments.</summary>
public interface ISceneEvent
{
    /// <summary>Raises this event whenever the other one is raised, with its arguments, until the returned action is
    /// called.</summary>
    Action Follow(ISceneEvent source);

    /// <summary>Copies the other event's bindings, each changed by this function, but not its listeners.</summary>
    internal void TakeBindings(ISceneEvent source, Func<Delegate, Delegate> change);
}
