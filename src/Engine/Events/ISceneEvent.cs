namespace Engine;

/// <summary>An event, whatever its arguments are.</summary>
public interface ISceneEvent
{
    /// <summary>Raises this event whenever the other one is raised, with its arguments, until the returned action is
    /// called.</summary>
    Action RaiseWith(ISceneEvent source);

    /// <summary>Replaces the bindings by those of the other event, each changed by this function. Listeners aren't
    /// copied.</summary>
    internal void CopyBindings(ISceneEvent source, Func<Delegate, Delegate> change);
}
