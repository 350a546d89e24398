namespace Engine;

/// <summary>An event whose bindings documents may author, by names.</summary>
public interface IBindable
{
    /// <summary>Calls an operation with the event's argument, or none.</summary>
    void Bind(object target, string operation);

    /// <summary>Calls it with an argument that never changes.</summary>
    void Bind(object target, string operation, object argument);
}
