namespace Tirro.PlayAlong;

/// <summary>Base of classes that follow the position of a song while it plays and when it jumps.</summary>
public abstract class KaraokePlaybackModel
{
    private ITransport? _transport;
    private Routine? _routine;

    public virtual ITransport? Transport
    {
        get => _transport;
        set
        {
            if (value == _transport)
                return;
            if (_transport is not null)
                Unsubscribe(_transport);
            Active = false;
            _transport = value;
            if (value is null)
                return;
            value.OnDidBeginTransport += Activate;
            value.OnDidEndTransport += Deactivate;
            value.OnBeginPosition += BeginSeek;
            value.OnUpdatePosition += ChangeToPosition;
            value.OnEndPosition += EndSeek;
            ChangeToPosition(value.Position);
            Active = value.Transporting;
        }
    }

    /// <summary>Whether <see cref="Update"/> runs.</summary>
    public bool Active
    {
        get => _routine is not null;
        set
        {
            if (value == Active)
                return;
            _routine?.Stop();
            _routine = value ? CoroutineHost.StartCoroutine(Update()) : null;
        }
    }

    /// <summary>Runs once a frame while the song plays.</summary>
    public abstract IEnumerator<Wait> Update();

    /// <summary>Called with the new position, in measures, when the song jumps.</summary>
    public abstract void ChangeToPosition(float position);

    private void Unsubscribe(ITransport transport)
    {
        transport.OnDidBeginTransport -= Activate;
        transport.OnDidEndTransport -= Deactivate;
        transport.OnBeginPosition -= BeginSeek;
        transport.OnUpdatePosition -= ChangeToPosition;
        transport.OnEndPosition -= EndSeek;
    }

    private void Activate() => Active = true;

    private void Deactivate() => Active = false;

    private void BeginSeek(float position) => Active = false;

    private void EndSeek(float position) => Active = _transport is { Transporting: true };
}
