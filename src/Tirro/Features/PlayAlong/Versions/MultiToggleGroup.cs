/*
 * Cross-fades the labels of the version buttons and slides a highlight behind the chosen one. Init
 * has to come before SetState, because it fills the list of available items in which SetState
 * looks up its version. Both end in Activate, which records the item, sets State and changes the
 * tooltip, but only SetState raises the event. The highlight slides after a choice, whereas Init,
 * a new size and a new layout type put it in place at once.
 */
using Modules.Content.Music;

namespace Tirro.PlayAlong;

/// <summary>The switch with which the learner chooses among the versions of a song's sound.</summary>
public sealed class MultiToggleGroup : LifecycleBehaviour, ISizeListener
{
    /// <summary>
    /// Taken off the button's width once, not per side: a button 105 wide gets a background 100
    /// wide.
    /// </summary>
    private const float BackgroundPadding = 5;

    private readonly List<ToggleItem> _availableItems = [];
    /// <summary>
    /// Null until Init finds an available version; ResizeBackground does nothing until then.
    /// </summary>
    private ToggleItem? _activeItem;
    /// <summary>
    /// Init runs for each song that is shown, and this keeps it from adding another layout handler
    /// each time.
    /// </summary>
    private bool _isSubscribedToLayout;

    public required IReadOnlyList<ToggleItem> ButtonItemsDefinitions { get; init; }

    /// <summary>The background of the chosen version.</summary>
    public required RectNode Background { get; init; }

    /// <summary>The seconds that it takes to show another choice.</summary>
    public float StateSwitchDuration { get; init; } = 0.1f;

    public SongStreamVersion State { get; private set; } = SongStreamVersion.BandFull;

    /// <summary>Raised with the chosen <see cref="SongStreamVersion"/>, as a number.</summary>
    public EngineEventWithInt OnStateChanged { get; init; } = new();

    /// <summary>Shows the available versions, and chooses the preferred one, or the first if that is missing.</summary>
    public void Init(IEnumerable<ISongStream> songStreams, SongStreamVersion preference)
    {
        SubscribeToLayout();
        var versions = songStreams.Select(static stream => stream.SongStreamVersion).ToHashSet();
        _availableItems.Clear();
        foreach (var item in ButtonItemsDefinitions)
        {
            item.RectTransform.Object.Active = versions.Contains(item.State);
            if (item.RectTransform.Object.Active)
                _availableItems.Add(item);
        }

        // Fading every label out first clears the choice that an earlier song may have left lit.
        foreach (var item in _availableItems)
            Fade(item, false);
        if (_availableItems.Count == 0)
            return;
        // No event is raised, since SongVersions.Show sets the tempos for this version itself, and
        // the learner has not chosen anything.
        Activate(_availableItems.Find(item => item.State == preference) ?? _availableItems[0], notifies: false);
        ResizeBackground();
    }

    public void SizeChanged() => ResizeBackground();

    /// <summary>
    /// The number is the enum's value, not the place of the button in the row.
    /// </summary>
    public void SetStateFromButton(int stateIndex) => SetState((SongStreamVersion)stateIndex);

    /// <summary>Chooses a version, which must be available, and raises <see cref="OnStateChanged"/>.</summary>
    public void SetState(SongStreamVersion nextState)
    {
        foreach (var item in _availableItems)
            Fade(item, false);
        if (_availableItems.Find(item => item.State == nextState) is not { } next)
        {
            Log.Error($"Trying to set button state to a non-existing state: {nextState}");
            return;
        }

        Activate(next, notifies: true);
        Background.TweenPosition(PositionOf(next), StateSwitchDuration).Ease(Ease.InOutQuad);
    }

    private void Activate(ToggleItem item, bool notifies)
    {
        Fade(item, true);
        _activeItem = item;
        State = item.State;
        // Inactive objects are searched too, so that the text is kept up to date while the
        // explanation is hidden.
        Object.GetBelow<SongTypeTooltip>(withInactive: true)?.SetToolTipText(item.Info);
        if (notifies)
            OnStateChanged.Raise((int)item.State);
    }

    private void Fade(ToggleItem item, bool isActive)
    {
        Fade(item.Active, isActive ? 1 : 0);
        Fade(item.Inactive, isActive ? 0 : 1);
    }

    private void Fade(Group group, float alpha)
    {
        // A fade that is still running would compete for the same alpha when choices follow
        // quickly.
        Stage.Running.Tweens.Kill(group);
        group.TweenAlpha(alpha, StateSwitchDuration);
    }

    private void SubscribeToLayout()
    {
        if (_isSubscribedToLayout)
            return;
        _isSubscribedToLayout = true;
        if (LayoutManager.Instance is { } manager)
            SubscribeUntilDestroy(manager.OnLayoutTypeChanged, _ => ResizeBackground());
        else
            Log.Warning("MultiToggleGroup.Init(): No LayoutManager found on scene");
    }

    /// <summary>Moves the background to the chosen version, after the layout has set the widths.</summary>
    private void ResizeBackground()
    {
        if (_activeItem is null)
            return;
        // The layout has to be current before widths and centres are read, and a running slide has
        // to end, or it would overwrite the position set below. The first available button can
        // stand for all, because VersionSwitch gives them equal widths.
        Stage.Running.Layout.ForceUpdate(Object);
        Stage.Running.Tweens.Kill(Background);
        Background.Width = _availableItems[0].RectTransform.Width - BackgroundPadding;
        Background.Position = PositionOf(_activeItem);
    }

    private Vector2 PositionOf(ToggleItem item)
    {
        // Adds the distance between the two centres, measured in the row, to the present position,
        // so the anchors don't matter. With the background at 10, its centre at 50 and the
        // button's centre at 150, the result is 10 + (150 - 50) = 110. Only x changes. Without a
        // row or a converted point, the background stays where it is.
        var row = Background.Object.Parent?.Rect;
        return row?.ToLocal(item.RectTransform.WorldMiddle) is { } target
            && row.ToLocal(Background.WorldMiddle) is { } current
            ? Background.Position + new Vector2(target.X - current.X, 0)
            : Background.Position;
    }
}
