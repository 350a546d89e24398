namespace Orvo.Core;

/// <summary>What the update batch asks of an observable in a pass.</summary>
internal interface IBatched
{
    void Apply(object update);

    /// <summary>Tells the handlers, if any update of the pass has changed the value.</summary>
    void Commit(ref ExceptionCollector faults);
}
