namespace Orvo.Core;

/// <summary>An observable whose changes wait in the queue of <see cref="MutableObservable"/>, which applies them
/// together.</summary>
internal interface IBatched
{
    void Apply(object update);

    /// <summary>Calls the handlers if the value has changed in this pass.</summary>
    void Commit(ref ExceptionCollector exceptions);
}
