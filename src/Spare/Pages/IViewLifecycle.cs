namespace Tirro.Shell;

using Promise = Orvo.Core.Promise;

/// <summary>A component of a page that is told when the page comes and goes, and may hold up either with its
/// promise.</summary>
public interface IViewLifecycle
{
    Promise WillAppear();

    void DidAppear();

    Promise WillDisappear();

    void DidDisappear();
}
