namespace Engine;

/// An event of any arguments.
public interface ISceneEvent
{
    /// From now on this event is raised whenever the other one is, with its arguments, until the result is called.
    Action Follow(ISceneEvent other);

    /// Authors the other event's bindings here, each as this function has changed it. Listeners stay behind.
    internal void TakeBindings(ISceneEvent other, Func<Delegate, Delegate> change);
}
