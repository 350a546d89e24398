namespace Orvo.UI;

/// What is shown and hidden as a whole hears each step of it. `animated` tells whether anybody can see it happen.
public interface IViewable
{
    void PrepareFirstAppear();

    void PrepareAppear();

    void WillAppear(bool animated);

    /// From 0 to 1.
    void UpdateAppear(float phase);

    void CancelAppear(bool animated);

    void DidAppear(bool animated);

    void WillDisappear(bool animated);

    /// From 0 to 1.
    void UpdateDisappear(float phase);

    /// The view stays.
    void CancelDisappear(bool animated);

    void DidDisappear(bool animated);
}
