namespace Orvo.UI;

/// <summary>Implemented by a container and its content, which share the same data.</summary>
public interface ILinkSharedData<TSharedData>
{
    TSharedData SharedData { get; set; }
}

/// <summary>A component that shows other content inside its object.</summary>
public abstract class ViewContainerBehaviour : LifecycleBehaviour, IViewContainer
{
    public abstract bool ShowContent { get; set; }

    public abstract SceneObject? ContentViewObject { get; }

    public abstract void Prepare();
}

/// <summary>Shows content inside its object, and shares data with it.</summary>
public class LinkedContainer<TSharedData> : ViewContainerBehaviour, ILinkSharedData<TSharedData>, IContentLinker
{
    public required ViewContainerMixin<LinkedContent<TSharedData>> ViewContainer { get; init; }

    public virtual TSharedData SharedData { get; set; } = default!;

    public override bool ShowContent
    {
        get => ViewContainer.ShowContent;
        set
        {
            ViewContainer.SetUp(Object, this);
            ViewContainer.ShowContent = value;
        }
    }

    public override SceneObject? ContentViewObject => ViewContainer.ContentViewObject;

    public override void Prepare() => ViewContainer.Prepare();

    public virtual void Link(SceneObject contentViewObject) =>
        contentViewObject.Get<LinkedContent<TSharedData>>()?.SharedData = SharedData;

    public virtual void Unlink(SceneObject contentViewObject) =>
        contentViewObject.Get<LinkedContent<TSharedData>>()?.SharedData = default!;

    protected override void WakeStep() => ViewContainer.SetUp(Object, this);

    protected override void EnableStep()
    {
        base.EnableStep();
        ViewContainer.Enable();
    }

    protected override void DisableStep()
    {
        ViewContainer.Disable();
        base.DisableStep();
    }
}

/// <summary>Content that gets its data from the container around it.</summary>
public class LinkedContent<TSharedData> : LifecycleBehaviour, ILinkSharedData<TSharedData>
{
    public TSharedData SharedData { get; set; } = default!;
}
