/*
 * Moves the song and changes its tempo, by buttons or by a finger on a bar. Each change is a
 * bracket on the transport: begin, any number of updates, end. For positions, MoveTo is the
 * update, and it keeps SongPosition, the progress bar and the transport together. _dragHeld marks
 * an open drag and keeps Rewind and Skip out of it.
 */
namespace Tirro.PlayAlong;

/// Where the song is, and how fast. Positions are measures.
internal sealed partial class TirrookeViewContent
{
    private const int WholeTempo = 100;

    private float _normalizedTempo = WholeTempo;
    /// <summary>
    /// _wasPlaying holds whether the song played before the drag, which stops it. _isMoving is set
    /// just while the transport takes a new position, so code that runs during that call can tell.
    /// </summary>
    private bool _wasPlaying, _dragHeld, _isMoving;

    public void Rewind() => Jump(SongProgress.GetRewindPosition());

    public void Skip() => Jump(SongProgress.GetSkipAheadPosition());

    /// A finger takes hold of the position. While beats are counted there is none to change.
    public void OnPositionProgressPointerDown()
    {
        if (TransportControl is not { Counting: false } transport)
            return;
        (_dragHeld, _wasPlaying) = (true, transport.Transporting);
        // Stopped only after _wasPlaying has been read, or the release could not know to resume.
        transport.Transporting = false;
        transport.BeginPositionChange();
        OnPositionProgressBarDrag();
    }

    public void OnPositionProgressBarDrag()
    {
        if (_dragHeld)
            MoveTo(SongProgress.ChosenPosition);
    }

    public void OnPositionProgressPointerUp()
    {
        // A press that was refused during counting never set _dragHeld, so its release does
        // nothing.
        if (!_dragHeld || TransportControl is not { } transport)
            return;
        _dragHeld = false;
        MoveTo(SongProgress.ChosenPosition);
        transport.EndPositionChange();
        OnPositionChanged?.Invoke(SongPosition);
        // With 32 measures, a release at 31 resumes, but at 31.5 less than one is left, and the
        // song stays stopped.
        if (_wasPlaying && !IsSongEnding)
            transport.Transporting = true;
    }

    public void OnTempoBarPointerDown()
    {
        TransportControl?.BeginTempoChange();
        OnTempoBarDrag();
    }

    public void OnTempoBarDrag() => TransportControl?.UpdateTempoChange(Tempo.CurrentTempoLevel.Tempo);

    public void OnTempoBarPointerUp()
    {
        OnTempoBarDrag();
        // Stored on release only, as a percentage, whereas the event below reports the tempo
        // itself.
        _normalizedTempo = Tempo.CurrentTempoLevel.Percents;
        TransportControl?.EndTempoChange();
        Tempo.Shake();
        OnTempoChanged?.Invoke(Tempo.CurrentTempoLevel.Tempo);
    }

    public void ShowPosition(float position) => SongProgress.Position = position;

    /// <summary>
    /// Goes past the checks in Jump, so it also works while beats are counted.
    /// </summary>
    public void RewindToStart() => JumpTo(0);

    private void Jump(float position)
    {
        if (!_dragHeld && TransportControl is { Counting: false })
            JumpTo(position);
    }

    private void JumpTo(float position)
    {
        TransportControl?.BeginPositionChange();
        MoveTo(position);
        TransportControl?.EndPositionChange();
        OnPositionChanged?.Invoke(position);
    }

    private void MoveTo(float position)
    {
        SongPosition = position;
        ShowPosition(position);
        _isMoving = true;
        TransportControl?.UpdatePositionChange(position);
        _isMoving = false;
    }
}
