using Orvo.Core.Container;

namespace Tirro.PlayAlong;

/// <summary>Moves and fades rows as a song plays: one is played, one waits, and others appear or disappear.</summary>
internal sealed class ScrollingPlaybackAnimation<T> where T : ScrollingPlaybackSection
{
    private readonly Func<PlaybackBarPositions> _getPositions;
    private readonly Pool<int, T> _rows;
    private ITransport? _transport;

    /// <summary>Whether the rows of a state stay when it ends, since the next state moves them on. While the song jumps
    /// they are removed.</summary>
    private bool _keepsRows;
    private int _rowCount;

    public ScrollingPlaybackAnimation(SceneObject container, Func<PlaybackBarPositions> getPositions)
    {
        _getPositions = getPositions;
        _rows = new(4, _ => Create(container), Activate, Deactivate, Destroy);
    }

    public AnimationSettings Settings { get; init; } = AnimationSettings.Defaults;

    public required Func<T> CreateItem { get; init; }

    public Action<int, T>? ActivateItem { get; init; }

    public Action<int, T>? DeactivateItem { get; init; }

    /// <summary>Called with a row that isn't needed any more. If it is null, the row's object is destroyed.</summary>
    public Action<T>? ReleaseItem { get; init; }

    /// <summary>Called with the index, the row, the song's position in measures, and how far the row has moved from
    /// waiting to being played, from 0 to 1.</summary>
    public Action<int, T, float, float>? UpdateItem { get; init; }

    /// <summary>The visible rows.</summary>
    public IReadOnlyCollection<T> Items => _rows.Items;

    public ITransport? Transport
    {
        get => _transport;
        set
        {
            if (_transport is not null)
            {
                _transport.OnDidBeginTransport -= OnTransportBegan;
                _transport.OnWillEndTransport -= OnTransportEnding;
                _transport.OnBeginPosition -= BeginSeek;
                _transport.OnEndPosition -= EndSeek;
            }

            _transport = value;
            if (value is null)
                return;
            value.OnDidBeginTransport += OnTransportBegan;
            value.OnWillEndTransport += OnTransportEnding;
            value.OnBeginPosition += BeginSeek;
            value.OnEndPosition += EndSeek;
        }
    }

    /// <summary>Removes all rows.</summary>
    public void Reset()
    {
        _rows.Clear();
        _rows.Flush();
    }

    /// <summary>Creates three states for each row, and three more in which the last row disappears.</summary>
    /// <param name="count">The number of rows.</param>
    /// <param name="indexToPosition">Returns the position of a row's bar in the song, in measures.</param>
    public IEnumerable<PlaybackAnimator.State> States(int count, Func<int, float> indexToPosition)
    {
        _rowCount = count;
        for (var i = 0; i <= count && count > 0; i++)
        {
            var begin = i == 0 ? indexToPosition(0) - 1 : indexToPosition(i - 1);
            // The last bar is empty, so its row disappears after half of it.
            var end = i < count ? indexToPosition(i) : begin + 0.5f;
            var moveEnd = begin + Settings.TransitionOffset;
            var moveBegin = end + Settings.TransitionOffset - Settings.TransitionDuration;
            yield return CreateArrivingState(i, begin, moveEnd);
            yield return CreateRestingState(i, moveEnd, moveBegin);
            yield return CreateLeavingState(i, moveBegin, end);
        }
    }

    /// <summary>Creates the state in which the row before <paramref name="i"/> still moves into place, although its bar
    /// has begun.</summary>
    private PlaybackAnimator.State CreateArrivingState(int i, float begin, float end) => new(begin, end)
    {
        Update = position =>
        {
            // The first row is in place before the song begins.
            var phase = i == 1 ? 1 : Settings.Curve.Evaluate(
                Math.Clamp((Settings.TransitionDuration + position - end) / Settings.TransitionDuration, 0, 1));
            var positions = _getPositions();
            MoveRow(i - 2, positions.CurrentLocation, positions.DespawnLocation,
                Settings.CurrentRowAlpha, Settings.DespawnRowAlpha, phase);
            UpdateRow(i - 2, position, 1);
            MoveUp(i - 1, i, positions, phase);
            UpdateRow(i - 1, position, phase);
        },
        Exit = isAfterLastState =>
        {
            ReleaseRow(i - 2);
            ReleaseUnlessPlaying(isAfterLastState, i - 1, i);
        },
    };

    /// <summary>Creates the state in which no row moves: <paramref name="i"/> waits, and the row before it is
    /// played.</summary>
    private PlaybackAnimator.State CreateRestingState(int i, float begin, float end) => new(begin, end)
    {
        Enter = () =>
        {
            var positions = _getPositions();
            SetRowLocation(i, positions.NextLocation, Settings.NextRowAlpha);
            SetRowLocation(i - 1, positions.CurrentLocation, Settings.CurrentRowAlpha);
        },
        Update = position =>
        {
            UpdateRow(i, position, 0);
            UpdateRow(i - 1, position, 1);
        },
        Exit = isAfterLastState => ReleaseUnlessPlaying(isAfterLastState, i - 1, i),
    };

    /// <summary>Creates the state in which row <paramref name="i"/> begins to move up, shortly before its
    /// bar.</summary>
    private PlaybackAnimator.State CreateLeavingState(int i, float begin, float end) => new(begin, end)
    {
        Update = position =>
        {
            var phase = Settings.Curve.Evaluate(Math.Clamp((position - begin) / Settings.TransitionDuration, 0, 1));
            var positions = _getPositions();
            // The old row fades only after the next bar has begun.
            MoveRow(i - 1, positions.CurrentLocation, positions.DespawnLocation, 1, 1, phase);
            UpdateRow(i - 1, position, 1);
            MoveUp(i, i + 1, positions, phase);
        },
        Exit = isAfterLastState => ReleaseUnlessPlaying(isAfterLastState, i - 1, i, i + 1),
    };

    private void MoveUp(int current, int next, PlaybackBarPositions positions, float phase)
    {
        MoveRow(current, positions.NextLocation, positions.CurrentLocation,
            Settings.NextRowAlpha, Settings.CurrentRowAlpha, phase);
        MoveRow(next, positions.SpawnLocation, positions.NextLocation,
            Settings.SpawnRowAlpha, Settings.NextRowAlpha, phase);
    }

    private void MoveRow(int i, float from, float to, float fromAlpha, float toAlpha, float phase) =>
        SetRowLocation(i, float.Lerp(from, to, phase), float.Lerp(fromAlpha, toAlpha, phase));

    private void SetRowLocation(int i, float location, float alpha)
    {
        if (!IsRow(i))
            return;
        var row = _rows.Get(i);
        row.Object.Rect.LocalPosition = row.Object.Rect.LocalPosition with { Y = location };
        row.Alpha = alpha;
    }

    private void UpdateRow(int i, float position, float phase)
    {
        if (IsRow(i))
            UpdateItem?.Invoke(i, _rows.Get(i), position, phase);
    }

    /// <summary>Removes rows after a jump. While the song plays they stay.</summary>
    private void ReleaseUnlessPlaying(bool isAfterLastState, params ReadOnlySpan<int> rows)
    {
        if (_keepsRows && !isAfterLastState)
            return;
        foreach (var i in rows)
            ReleaseRow(i);
    }

    private void ReleaseRow(int i)
    {
        if (_rows.Contains(i))
            _rows.Remove(i);
    }

    private bool IsRow(int i) => i >= 0 && i < _rowCount;

    private T Create(SceneObject container)
    {
        var row = CreateItem();
        container.Add(row.Object);
        return row;
    }

    private void Activate(int i, T row)
    {
        row.Alpha = 1;
        ActivateItem?.Invoke(i, row);
    }

    private void Deactivate(int i, T row)
    {
        row.Alpha = 0;
        DeactivateItem?.Invoke(i, row);
    }

    private void Destroy(T row)
    {
        if (ReleaseItem is null)
            row.Object.Destroy();
        else
            ReleaseItem(row);
    }

    private void OnTransportBegan() => _keepsRows = true;

    private void OnTransportEnding() => _keepsRows = false;

    private void BeginSeek(float position) => _keepsRows = false;

    // Rows are also kept after a jump during a pause, so that those at the new position stay.
    private void EndSeek(float position) => _keepsRows = true;
}
