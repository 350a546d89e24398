namespace Engine;

/// An event whose bindings documents may author, by names.
public interface IBindable
{
    /// Calls an operation with the event's argument, or none.
    void Bind(object target, string operation);

    /// Calls it with an argument that never changes.
    void Bind(object target, string operation, object argument);
}
