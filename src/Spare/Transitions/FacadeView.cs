namespace Orvo.UI;

/// <summary>A view whose content is created when it is shown, and destroyed when it is hidden. The content is notified
/// of each step later in the same frame, when it is started and linked.</summary>
public class FacadeView<TContent, TLinked> : View, IFacadeView
    where TContent : Component
    where TLinked : LinkedBehaviour
{
    private readonly Queue<Action> _pendingCalls = [];
    private TLinked? _source;
    private TContent? _contentInstance;
    private IViewable? _viewable;
    private bool _isLeaving;

    /// <summary>Whether the content is kept, with its state, while the view is hidden.</summary>
    public bool KeepContentObjectAlive { get; init; }

    /// <summary>The template of the content. If null, this is an ordinary view.</summary>
    public Template<TContent>? ContentTemplate { get; init; }

    /// <summary>The parent of the content, by default the view's own object.</summary>
    public SceneObject? ContentContainer { get; set; }

    public TContent? Content { get => _contentInstance.OrNull(); set => _contentInstance = value; }

    public TLinked Linked => _source ??= Object.Get<TLinked>()
        ?? throw new InvalidOperationException(
            $"FacadeView requires a LinkedBehaviour of type {typeof(TLinked).FullName}");

    public LinkedBehaviour ConcreteTypeLinked => Linked;

    public Component? ConcreteTypeContent => Content;

    public LinkedBehaviour? GetLinkedContent() => Content?.Object.Get<LinkedBehaviour>();

    public void DisposeContent()
    {
        if (Content is not { } content)
            return;
        Linked.Target = null;
        if (KeepContentObjectAlive)
        {
            content.Object.Active = false;
            return;
        }

        content.Object.Destroy();
        Content = null;
        _viewable = null;
    }

    public override void PrepareAppear()
    {
        FinishLeaving();
        base.PrepareAppear();
        if (ContentTemplate is null)
            return;
        if (Content is { } existing)
            existing.Object.Active = true;
        else
            MakeContent(ContentTemplate);
        if (Content is null)
            return;
        RunBeforeLateUpdates(() => Linked.Target = GetLinkedContent());
        RunBeforeLateUpdates(() =>
        {
            _viewable?.PrepareFirstAppear();
            _viewable?.PrepareAppear();
        });
    }

    public override void WillAppear(bool animated)
    {
        FinishLeaving();
        base.WillAppear(animated);
        RunBeforeLateUpdates(() => _viewable?.WillAppear(animated));
    }

    public override void UpdateAppear(float phase) => RunAfterLateUpdates(() =>
    {
        _viewable?.UpdateAppear(phase);
        base.UpdateAppear(phase);
    });

    public override void CancelAppear(bool animated) => Leave(() =>
    {
        _viewable?.CancelAppear(animated);
        base.CancelAppear(animated);
    });

    public override void DidAppear(bool animated) => RunAfterLateUpdates(() =>
    {
        _viewable?.DidAppear(animated);
        base.DidAppear(animated);
    });

    public override void WillDisappear(bool animated) => RunAfterLateUpdates(() =>
    {
        _viewable?.WillDisappear(animated);
        base.WillDisappear(animated);
    });

    public override void UpdateDisappear(float phase) => RunAfterLateUpdates(() =>
    {
        _viewable?.UpdateDisappear(phase);
        base.UpdateDisappear(phase);
    });

    public override void CancelDisappear(bool animated) => RunAfterLateUpdates(() =>
    {
        _viewable?.CancelDisappear(animated);
        base.CancelDisappear(animated);
    });

    public override void DidDisappear(bool animated) => Leave(() =>
    {
        _viewable?.DidDisappear(animated);
        base.DidDisappear(animated);
    });

    private void MakeContent(Template<TContent> template)
    {
        var contentObject = template();
        (ContentContainer ?? Object).Add(contentObject);
        Content = contentObject.Get<TContent>();
        _viewable = contentObject.Get<IViewable>();
        if (Content is not null)
            return;
        Log.Error($"{Object.Name}.PrepareAppear: the content template holds no {typeof(TContent).Name}.");
        _viewable = null;
        contentObject.Destroy();
    }

    /// <summary>Runs the last step of a view that disappears, and then removes its content.</summary>
    private void Leave(Action step)
    {
        _isLeaving = true;
        RunAfterLateUpdates(() =>
        {
            step();
            DisposeContent();
            _isLeaving = false;
        });
    }

    /// <summary>Runs the waiting steps up to the removal of the content, if the view is shown again in the frame in
    /// which it was left. Otherwise the new content would be removed.</summary>
    private void FinishLeaving()
    {
        while (_isLeaving)
            RunNextCall();
    }

    /// <summary>Runs a step before all other components update late in this frame, so that they see its
    /// result.</summary>
    private void RunBeforeLateUpdates(Action step)
    {
        _pendingCalls.Enqueue(step);
        EngineFirst.ExecuteInLateUpdate(RunNextCall);
    }

    /// <summary>Runs a step after all other components have updated late in this frame.</summary>
    private void RunAfterLateUpdates(Action step)
    {
        _pendingCalls.Enqueue(step);
        EngineLast.ExecuteInLateUpdate(RunNextCall);
    }

    private void RunNextCall()
    {
        if (Exists && _pendingCalls.TryDequeue(out var step))
            step();
    }
}
