namespace Spare;

/// <summary>A component of a page that is called when the page appears and disappears, and can delay both by its
/// promise.</summary>
public interface IViewLifecycle
{
    Promise WillAppear();

    void DidAppear();

    Promise WillDisappear();

    void DidDisappear();
}
