namespace Engine;

/// <summary>An event of any arguments.</summary>
public interface ISceneEvent
{
    /// <summary>From now on this event is raised whenever the other one is, with its arguments, until the result is
    /// called.</summary>
    Action Follow(ISceneEvent other);

    /// <summary>Authors the other event's bindings here, each as this function has changed it. Listeners stay
    /// behind.</summary>
    internal void TakeBindings(ISceneEvent other, Func<Delegate, Delegate> change);
}
