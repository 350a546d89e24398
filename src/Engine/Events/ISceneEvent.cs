namespace Engine;

/// An event of any arguments, as copies see it.
internal interface ISceneEvent
{
    /// Authors the other event's bindings here, each as this function has changed it. Listeners stay behind.
    void TakeBindings(ISceneEvent other, Func<Delegate, Delegate> change);
}
