namespace Tamsil;

/// <summary>Applies the queued changes of the learner's model in the frame after something was queued.</summary>
public sealed class BatchEffectMutator : Behaviour
{
    public void QueueUpdate() => Enabled = true;

    protected override void WakeStep() => MutableObservable.OnUpdateQueued += QueueUpdate;

    protected override void UpdateStep()
    {
        Enabled = false;
        MutableObservable.ApplyUpdateBatch();
    }

    protected override void DestroyStep() => MutableObservable.OnUpdateQueued -= QueueUpdate;
}
