namespace Orvo.UI;

/// <summary>What is shown and hidden as a whole hears each step of it. `animated` tells whether anybody can see it
/// happen.</summary>
public interface IViewable
{
    void PrepareFirstAppear();

    void PrepareAppear();

    void WillAppear(bool animated);

    /// <summary>From 0 to 1.</summary>
    void UpdateAppear(float phase);

    void CancelAppear(bool animated);

    void DidAppear(bool animated);

    void WillDisappear(bool animated);

    /// <summary>From 0 to 1.</summary>
    void UpdateDisappear(float phase);

    /// <summary>The view stays.</summary>
    void CancelDisappear(bool animated);

    void DidDisappear(bool animated);
}
