namespace Orvo.UI;

/// <summary>Replaces a view that disappears by a snapshot, so that its content needn't be updated any more.</summary>
public sealed class SnapshotMixin : Behaviour
{
    private readonly RawImage _cachedSnapshot = new() { Enabled = false };

    /// <summary>Whether the view has appeared since the last snapshot, which is then out of date.</summary>
    private bool _appearComplete;

    private bool _isLeaving;

    /// <summary>Whether the snapshot is destroyed when the view has disappeared.</summary>
    public bool DestroySnapshotAfterDisappear { get; init; }

    /// <summary>Takes the snapshot. Has to be called at the end of a frame.</summary>
    public void UpdateSnapshot()
    {
        var texture = Stage.Running.Surface.Capture();
        texture.Seal();
        _cachedSnapshot.Texture?.Destroy();
        _cachedSnapshot.Texture = texture;
        var corners = Rect.WorldCorners();
        var size = Stage.Running.Surface.Size;
        var from = corners[0] / size;
        var to = corners[2] / size;
        _cachedSnapshot.Part = new(from.X, from.Y, to.X - from.X, to.Y - from.Y);
        _appearComplete = false;
    }

    protected override void WakeStep()
    {
        Object.Add(_cachedSnapshot);
        if (Object.Get<ViewableBehaviour>() is not { } viewable)
            return;
        viewable.OnWillAppear.AddListener(() => _cachedSnapshot.Enabled = false);
        viewable.OnDidAppear.AddListener(() => _appearComplete = true);
        viewable.OnCancelAppear.AddListener(() => _cachedSnapshot.Enabled = true);
        viewable.OnWillDisappear.AddListener(() => Begin(viewable));
        viewable.OnCancelDisappear.AddListener(() => Return(viewable));
        viewable.OnDidDisappear.AddListener(End);
    }

    protected override void DestroyStep() => _cachedSnapshot.Texture?.Destroy();

    private void Begin(ViewableBehaviour viewable)
    {
        _isLeaving = true;
        if (ActiveAndEnabled)
            StartRoutine(Capture(viewable));
        else
            _cachedSnapshot.Enabled = true;
    }

    private IEnumerator<Wait> Capture(ViewableBehaviour viewable)
    {
        yield return Wait.EndOfFrame;
        if (!_isLeaving)
            yield break;
        if (_appearComplete)
            UpdateSnapshot();
        _cachedSnapshot.Enabled = true;
        SetContent(viewable, false);
    }

    /// <summary>Called when the view stays after all.</summary>
    private void Return(ViewableBehaviour viewable)
    {
        _isLeaving = false;
        _appearComplete = true;
        _cachedSnapshot.Enabled = false;
        SetContent(viewable, true);
    }

    private static void SetContent(ViewableBehaviour viewable, bool active)
    {
        if (viewable is IFacadeView { ConcreteTypeContent: { } content })
            content.Object.Active = active;
    }

    private void End()
    {
        _isLeaving = false;
        if (!DestroySnapshotAfterDisappear)
            return;
        _cachedSnapshot.Enabled = false;
        _cachedSnapshot.Texture?.Destroy();
        _cachedSnapshot.Texture = null;
    }
}
