namespace Tirro.PlayAlong;

/// <summary>Shows a song as rows that scroll with the music. Subclasses define the rows.</summary>
internal abstract class ScrollingPlayback<T> : StateBehaviour where T : ScrollingPlaybackSection
{
    private PlaybackAnimator? _animator;
    private ITransport? _transport;

    /// <summary>The size for which the rows were built last.</summary>
    private (float Width, LayoutType Type) _builtSize;

    /// <summary>The parent of the rows, whose positions are relative to its pivot.</summary>
    public required SceneObject Container { get; init; }

    public required IReadOnlyList<PlaybackBarPositionsConfig> BarPositionConfigs { get; init; }

    public ITransport? Transport
    {
        get => _transport;
        set
        {
            if (Active && _transport is not null)
                DisconnectTransport();
            _transport = value;
            if (Active && value is not null)
                ConnectTransport();
        }
    }

    protected abstract ScrollingPlaybackAnimation<T> Scroller { get; }

    /// <summary>The current size. If it changes, the rows are built again.</summary>
    private (float Width, LayoutType Type) AvailableSize => (Container.Rect.Width, LayoutManager.CurrentLayoutType);

    private PlaybackAnimator Animator => _animator ??= Object.GetOrAdd<PlaybackAnimator>();

    /// <summary>Rebuilds the rows.</summary>
    public void UpdateStates()
    {
        _builtSize = AvailableSize;
        Animator.Clear();
        Scroller.Reset();
        Animator.SetStates(States());
    }

    /// <summary>Creates the states that move the rows along the song.</summary>
    protected abstract IEnumerable<PlaybackAnimator.State> States();

    /// <summary>Finds the positions of the rows for the current window.</summary>
    protected PlaybackBarPositions BarPositions() =>
        LayoutManager.Instance?.GetBestCompatibleLayoutConfig(BarPositionConfigs, static c => c.LayoutType)?.Positions
        ?? throw new InvalidOperationException($"{this} has no row positions for this screen.");

    /// <summary>Connects to the song. The scroller comes first, since it has to know whether the song plays when the
    /// animator moves on.</summary>
    protected virtual void ConnectTransport()
    {
        Scroller.Transport = _transport;
        Animator.Transport = _transport;
        UpdateStates();
    }

    protected virtual void DisconnectTransport() => Scroller.Transport = Animator.Transport = null;

    protected override void LateStep()
    {
        base.LateStep();
        if (Active && _transport is not null && _builtSize != AvailableSize)
            UpdateStates();
    }

    protected override void OnEnter()
    {
        if (_transport is not null)
            ConnectTransport();
    }

    protected override void OnExit()
    {
        if (_transport is not null)
            DisconnectTransport();
    }
}
