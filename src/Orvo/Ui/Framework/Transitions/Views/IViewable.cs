namespace Orvo.UI;

/// <summary>Something that is shown and hidden as a whole, and is notified of each step. If <c>animated</c> is false,
/// the change happens at once.</summary>
public interface IViewable
{
    /// <summary>Called once, before the first appearance.</summary>
    void PrepareFirstAppear();

    /// <summary>Called before each transition begins.</summary>
    void PrepareAppear();

    void WillAppear(bool animated);

    /// <summary>Called with the progress from 0 to 1.</summary>
    void UpdateAppear(float phase);

    /// <summary>Called when the view stays hidden after all.</summary>
    void CancelAppear(bool animated);

    void DidAppear(bool animated);

    void WillDisappear(bool animated);

    /// <summary>Called with the progress from 0 to 1.</summary>
    void UpdateDisappear(float phase);

    /// <summary>Called when the view stays shown after all.</summary>
    void CancelDisappear(bool animated);

    void DidDisappear(bool animated);
}
