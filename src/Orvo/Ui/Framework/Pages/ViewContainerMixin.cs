namespace Orvo.UI;

/// <summary>Creates content when it is shown, and destroys it when it is hidden.</summary>
public interface IViewContainer
{
    bool ShowContent { get; set; }

    /// <summary>The content, or null while it isn't shown.</summary>
    SceneObject? ContentViewObject { get; }

    /// <summary>Creates the content ahead of time. It wakes only when it is shown.</summary>
    void Prepare();
}

/// <summary>Gives new content its data before it wakes, and removes them before it is destroyed.</summary>
public interface IContentLinker
{
    void Link(SceneObject contentViewObject);

    void Unlink(SceneObject contentViewObject);
}

/// <summary>How a container's content and its host depend on each other.</summary>
[Flags]
public enum VisibilityAndActiveStatus
{
    Nothing = 0,

    /// <summary>The content is shown while the host is enabled.</summary>
    ShowWhenEnabled = 1,

    /// <summary>The host is active while its content is shown.</summary>
    ActivateHostWhenShown = 2,
}

/// <summary>Callbacks at the steps of the content's life.</summary>
public sealed class LifecycleEventHandlers
{
    public SceneEvent ContentWillAppear { get; } = new();
    public SceneEvent<SceneObject> ContentDidAppear { get; } = new();
    public SceneEvent<SceneObject> ContentWillDisappear { get; } = new();
    public SceneEvent<SceneObject> ContentDidDisappear { get; } = new();
}

/// <summary>Creates the content of its host, such as a page, each time it is shown. What has to last longer than the
/// content belongs to the host.</summary>
public class ViewContainerMixin<TContent> : IViewContainer where TContent : class
{
    private SceneObject? _host;
    private IContentLinker? _contentLinker;
    private bool _showContent;
    private SceneObject? _preparedContent;

    public ViewContainerMixin() { }

    public ViewContainerMixin(
        SceneObject parent, Template<TContent> content,
        VisibilityAndActiveStatus mode = VisibilityAndActiveStatus.ShowWhenEnabled)
    {
        ContentParent = parent;
        Content = content;
        VisibilityMode = mode;
    }

    public Template<TContent>? Content { get; init; }

    public SceneObject? ContentParent { get; init; }

    public VisibilityAndActiveStatus VisibilityMode { get; init; } = VisibilityAndActiveStatus.ActivateHostWhenShown;

    public LifecycleEventHandlers LifecycleEvents { get; } = new();

    public SceneObject? ContentViewObject { get; private set; }

    public virtual bool ShowContent
    {
        get => _showContent;
        set
        {
            if (value == _showContent)
                return;
            // Stored first, because activating the host may call this again.
            _showContent = value;
            if (VisibilityMode.HasFlag(VisibilityAndActiveStatus.ActivateHostWhenShown))
                _host?.Active = value;
            if (value)
                CreateContentObject();
            else
                DestroyContentObject();
        }
    }

    /// <summary>Connects the container to its host. Must be called before content is shown.</summary>
    public void SetUp(SceneObject host, IContentLinker contentLinker)
    {
        Contract.Assert(Content is not null, RequiredField(host, "content") + " is required!");
        Contract.Assert(ContentParent is not null, RequiredField(host, "contentParent") + " is required!");
        _host = host;
        _contentLinker = contentLinker;
    }

    public void Enable()
    {
        if (VisibilityMode.HasFlag(VisibilityAndActiveStatus.ShowWhenEnabled))
            ShowContent = true;
    }

    public void Disable()
    {
        if (VisibilityMode.HasFlag(VisibilityAndActiveStatus.ShowWhenEnabled))
            ShowContent = false;
    }

    public void Prepare()
    {
        if (!_showContent)
            _preparedContent ??= Content?.Invoke();
    }

    protected virtual SceneObject CreateContentObject()
    {
        LifecycleEvents.ContentWillAppear.Raise();
        Contract.Assert(ContentViewObject is null or { Exists: false }, "Linked Content Already Instantiated");
        if (Content is null || ContentParent is null || _contentLinker is null)
            throw new InvalidOperationException("The container was not set up.");
        var content = _preparedContent ?? Content();
        _preparedContent = null;
        content.Active = false;
        ContentParent.Add(content);
        _contentLinker.Link(content);
        content.Active = true;
        ContentViewObject = content;
        LifecycleEvents.ContentDidAppear.Raise(content);
        return content;
    }

    /// <summary>Destroys the content, even if one of the callbacks throws.</summary>
    protected void DestroyContentObject()
    {
        if (ContentViewObject is not { } content)
            return;
        try
        {
            try
            {
                LifecycleEvents.ContentWillDisappear.Raise(content);
            }
            finally
            {
                _contentLinker?.Unlink(content);
                content.DestroyNow();
            }

            LifecycleEvents.ContentDidDisappear.Raise(content);
        }
        finally
        {
            ContentViewObject = null;
        }
    }

    private static string RequiredField(SceneObject host, string fieldName) =>
        $"{host.Name}.ViewContainerMixin.{fieldName}";
}
