namespace Tirro.Shell;

using Promise = Orvo.Core.Promise;

/// A component of a page that is told when the page comes and goes, and may hold up either with its promise.
public interface IViewLifecycle
{
    Promise WillAppear();

    void DidAppear();

    Promise WillDisappear();

    void DidDisappear();
}
