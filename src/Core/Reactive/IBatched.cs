namespace Orvo.Core;

/// <summary>An observable that takes part in the update batch.</summary>
internal interface IBatched
{
    void Apply(object update);

    /// <summary>Calls the handlers if the value has changed in this pass.</summary>
    void Commit(ref ExceptionCollector exceptions);
}
