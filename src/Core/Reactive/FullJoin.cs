namespace Orvo.Core.Cursor;

/// <summary>A pair of observables. Changes are written to both, the right one first, so the update function runs
/// twice.</summary>
public sealed class FullJoin<TLeft, TRight>(IMutableObservable<TLeft> left, IMutableObservable<TRight> right)
    : JoinRight<TLeft, TRight>(left, right)
{
    public override void Swap(Func<(TLeft, TRight), (TLeft, TRight)> updateFunction, Action? completion)
    {
        var completed = 0;
        // Each side calls this once; the second call completes the change.
        Action? joint = completion is null
            ? null
            : () =>
            {
                if (++completed >= 2)
                    completion();
            };
        right.Swap(
            value =>
            {
                var (_, updated) = updateFunction((Left, value));
                return ValEq(value, updated) ? value : updated;
            },
            joint);
        base.Swap(updateFunction, joint);
    }
}
