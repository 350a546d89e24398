namespace Spare;

/// <summary>Called by a page controller when its pages appear and disappear.</summary>
public interface IViewStatusDelegate
{
    void WillAppear(SceneObject view);

    void DidAppear(SceneObject view);

    void WillDisappear(SceneObject view);

    void DidDisappear(SceneObject view);
}

/// <summary>The base of components that a page controller calls for its pages.</summary>
public abstract class ViewStatusDelegate : Component, IViewStatusDelegate
{
    public abstract void WillAppear(SceneObject view);

    public abstract void DidAppear(SceneObject view);

    public abstract void WillDisappear(SceneObject view);

    public abstract void DidDisappear(SceneObject view);
}
