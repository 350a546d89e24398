namespace Engine;

/// <summary>Runs the wake, enable, disable and destroy steps of components.</summary>
internal static class Lifecycle
{
    /// <summary>Empty lists for reuse. The components of a tree are collected in a list before their steps run, since
    /// steps may change the tree, or activate other trees.</summary>
    private static readonly Stack<List<Component>> Spare = new();

    /// <summary>Enables or disables the components of a tree after its flags have changed. All of them wake before the
    /// first is enabled.</summary>
    public static void Refresh(SceneObject target)
    {
        var active = target is { Active: true, Exists: true } &&
            (target.Parent is { } parent ? parent.ActiveInTree : target.Scene is { HasEnded: false });
        if (target.ActiveInTree == active)
            return;

        var components = SetActiveInTree(target, active);
        if (active)
        {
            foreach (var component in components)
                Wake(component);
            foreach (var component in components)
                Refresh(component);
            Stage.Current?.Layout.InvalidateOrder(target);
        }
        else
        {
            Stage.Current?.Layout.InvalidateOrder(target);
            Stage.Current?.Routines.StopInactive();
            foreach (var component in components)
                Refresh(component);
        }

        ReturnSpare(components);
    }

    /// <summary>Wakes and enables a component that was added to an active object.</summary>
    public static void Begin(Component component)
    {
        Wake(component);
        Refresh(component);
    }

    /// <summary>Runs the enable or disable step if <see cref="Component.ActiveAndEnabled"/> has changed.</summary>
    public static void Refresh(Component component)
    {
        var isEnabled = component.ActiveAndEnabled;
        if (component.IsSwitchedOn == isEnabled)
            return;
        // The enable step waits for the end of the wake step, and never runs on an object that was destroyed meanwhile.
        if (isEnabled && (component.Phase != LifePhase.Awake || component.Object.IsPendingDestroy))
            return;
        component.IsSwitchedOn = isEnabled;
        if (isEnabled)
        {
            (component as Behaviour)?.JoinUpdateLoop();
            if (component is ISizeListener)
                component.Rect.OnSizeListenerEnabled();
            RunSafely(component, static c => c.EnableStep());
        }
        else
        {
            (component as Behaviour)?.LeaveUpdateLoop();
            RunSafely(component, static c => c.DisableStep());
        }
    }

    /// <summary>Runs the disable and destroy steps of a whole tree. After that its objects and components don't exist
    /// any more.</summary>
    public static void End(SceneObject target)
    {
        if (!target.Exists)
            return;
        var components = SetActiveInTree(target, false, withInactive: true);
        Stage.Current?.Routines.StopInactive();
        foreach (var component in components)
            Refresh(component);
        foreach (var component in components)
            End(component);
        ReturnSpare(components);
        MarkDestroyed(target);
    }

    public static void End(Component component)
    {
        if (component.Phase >= LifePhase.Ending)
            return;
        // A component that never woke has nothing to undo in its destroy step.
        var hasWoken = component.Phase != LifePhase.New;
        component.Phase = LifePhase.Ending;
        Refresh(component);
        if (component is Behaviour behaviour)
            Stage.Current?.Routines.StopAll(behaviour);
        if (hasWoken)
            RunSafely(component, static c => c.DestroyStep());
        component.Phase = LifePhase.Ended;
    }

    private static void Wake(Component component)
    {
        if (component.Phase != LifePhase.New || component.Object is not { ActiveInTree: true, IsPendingDestroy: false })
            return;
        component.Phase = LifePhase.Waking;
        RunSafely(component, static c => c.WakeStep());
        if (component.Phase == LifePhase.Waking)
            component.Phase = LifePhase.Awake;
    }

    /// <summary>Sets the active flag throughout the tree, and returns its components, parents first.</summary>
    private static List<Component> SetActiveInTree(SceneObject target, bool active, bool withInactive = false)
    {
        var components = Spare.TryPop(out var spare) ? spare : [];
        SetActiveInTree(target, active, components, withInactive);
        return components;
    }

    private static void ReturnSpare(List<Component> components)
    {
        components.Clear();
        Spare.Push(components);
    }

    private static void SetActiveInTree(
        SceneObject target, bool active, List<Component> components, bool withInactive = false)
    {
        target.ActiveInTree = active;
        components.AddRange(target.ComponentList);
        foreach (var child in target.ChildList)
        {
            if (withInactive || child.Active)
                SetActiveInTree(child, active, components, withInactive);
        }
    }

    private static void MarkDestroyed(SceneObject target)
    {
        target.Exists = false;
        // The last steps may have added components.
        foreach (var component in target.ComponentList)
            component.Phase = LifePhase.Ended;
        foreach (var child in target.ChildList)
            MarkDestroyed(child);
    }

    private static void RunSafely(Component component, Action<Component> step)
    {
        try
        {
            step(component);
        }
        catch (Exception error)
        {
            LogOutput.WriteException(error, component.ToString());
        }
    }
}
