namespace Orvo.Core;

/// What the update batch asks of an observable in a pass.
internal interface IBatched
{
    void Apply(object update);

    /// Tells the handlers, if any update of the pass has changed the value.
    void Commit(ref Faults faults);
}
