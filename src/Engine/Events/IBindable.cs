namespace Engine;

/// <summary>An event to which XML templates can bind methods by name.</summary>
public interface IBindable
{
    /// <summary>Binds a method that gets the event's argument, or none.</summary>
    void Bind(object target, string operation);

    /// <summary>Binds a method that always gets this argument.</summary>
    void Bind(object target, string operation, object argument);
}
