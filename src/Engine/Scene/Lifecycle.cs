namespace Engine;

/// <summary>Runs the life steps of components when trees become active, inactive or end.</summary>
internal static class Lifecycle
{
    /// <summary>Lists in use while a tree is walked; steps may change the tree, and may activate other trees.</summary>
    private static readonly Stack<List<Component>> Spare = new();

    /// <summary>Brings a tree in line with its flags: wake for all of it first, then enable in the same
    /// order.</summary>
    public static void Refresh(SceneObject target)
    {
        var active = target is { Active: true, Exists: true } &&
            (target.Parent is { } parent ? parent.ActiveInTree : target.Scene is { HasEnded: false });
        if (target.ActiveInTree == active)
            return;

        var components = Mark(target, active);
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

        Return(components);
    }

    public static void Begin(Component component)
    {
        Wake(component);
        Refresh(component);
    }

    public static void Refresh(Component component)
    {
        var on = component.ActiveAndEnabled;
        // While it wakes it waits for that to end; what was destroyed meanwhile never comes to life.
        if (component.IsSwitchedOn == on || on && (component.Phase != LifePhase.Awake || component.Object.IsPendingDestroy))
            return;
        component.IsSwitchedOn = on;
        if (on)
        {
            (component as Behaviour)?.EnterFrames();
            if (component is ISizeChanged)
                component.Rect.SizeSeen();
            Guard(component, static c => c.EnableStep());
        }
        else
        {
            (component as Behaviour)?.LeaveFrames();
            Guard(component, static c => c.DisableStep());
        }
    }

    /// <summary>Disable and destroy steps of a whole tree, which then counts as missing.</summary>
    public static void End(SceneObject target)
    {
        if (!target.Exists)
            return;
        var components = Mark(target, false, withInactive: true);
        Stage.Current?.Routines.StopInactive();
        foreach (var component in components)
            Refresh(component);
        foreach (var component in components)
            End(component);
        Return(components);
        MarkDestroyed(target);
    }

    public static void End(Component component)
    {
        if (component.Phase >= LifePhase.Ending)
            return;
        var hasWoken = component.Phase != LifePhase.New;
        component.Phase = LifePhase.Ending;
        Refresh(component);
        if (component is Behaviour behaviour)
            Stage.Current?.Routines.StopAll(behaviour);
        if (hasWoken)
            Guard(component, static c => c.DestroyStep());
        component.Phase = LifePhase.Ended;
    }

    private static void Wake(Component component)
    {
        if (component.Phase != LifePhase.New || component.Object is not { ActiveInTree: true, IsPendingDestroy: false })
            return;
        component.Phase = LifePhase.Waking;
        Guard(component, static c => c.WakeStep());
        if (component.Phase == LifePhase.Waking)
            component.Phase = LifePhase.Awake;
    }

    /// <summary>All components of the tree, parents first.</summary>
    private static List<Component> Mark(SceneObject target, bool active, bool withInactive = false)
    {
        var components = Spare.TryPop(out var spare) ? spare : [];
        Mark(target, active, components, withInactive);
        return components;
    }

    private static void Return(List<Component> components)
    {
        components.Clear();
        Spare.Push(components);
    }

    private static void Mark(SceneObject target, bool active, List<Component> components, bool withInactive = false)
    {
        target.ActiveInTree = active;
        components.AddRange(target.ComponentList);
        foreach (var child in target.ChildList)
        {
            if (withInactive || child.Active)
                Mark(child, active, components, withInactive);
        }
    }

    private static void MarkDestroyed(SceneObject target)
    {
        target.Exists = false;
        // Some may have joined during the last steps.
        foreach (var component in target.ComponentList)
            component.Phase = LifePhase.Ended;
        foreach (var child in target.ChildList)
            MarkDestroyed(child);
    }

    private static void Guard(Component component, Action<Component> step)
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
