namespace Orvo.Core.Cursor;

/// <summary>A pair of observables of which only the left one can be changed. Changes of the right part are
/// ignored.</summary>
public class JoinRight<TLeft, TRight>(IMutableObservable<TLeft> left, IObservable<TRight> right)
    : Zipper<TLeft, TRight>(left, right), IMutableObservable<(TLeft, TRight)>
{
    public void Swap(Func<(TLeft, TRight), (TLeft, TRight)> updateFunction) => Swap(updateFunction, null);

    public virtual void Swap(Func<(TLeft, TRight), (TLeft, TRight)> updateFunction, Action? completion) =>
        left.Swap(
            value =>
            {
                var (updated, _) = updateFunction((value, Right));
                return ValEq(value, updated) ? value : updated;
            },
            completion);
}
