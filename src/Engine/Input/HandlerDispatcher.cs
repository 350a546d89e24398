namespace Engine;

/// <summary>Finds and calls the handlers of an event, and logs their exceptions.</summary>
internal static class HandlerDispatcher
{
    /// <summary>Returns the nearest object, from this one upwards, that has an enabled handler of this type.</summary>
    public static SceneObject? NearestWithHandler<T>(SceneObject? from) where T : class
    {
        for (var ancestor = from; ancestor is not null; ancestor = ancestor.Parent)
        {
            if (FindHandler<T>(ancestor) is not null)
                return ancestor;
        }

        return null;
    }

    public static T? FindHandler<T>(SceneObject target) where T : class
    {
        foreach (var component in target.ComponentList)
        {
            if (component is T handler && component.ActiveAndEnabled)
                return handler;
        }

        return null;
    }

    /// <summary>Calls all handlers on this object.</summary>
    public static void Send<T, TEvent>(SceneObject? target, TEvent data, Action<T, TEvent> call) where T : class
    {
        if (target is not { Exists: true, IsPendingDestroy: false })
            return;
        // By index, since a handler may add components or take them away.
        for (var i = 0; i < target.ComponentList.Count; i++)
        {
            if (target.ComponentList[i] is { ActiveAndEnabled: true } component and T handler)
            {
                try
                {
                    call(handler, data);
                }
                catch (Exception error)
                {
                    LogOutput.WriteException(error, component.ToString());
                }
            }
        }
    }
}
