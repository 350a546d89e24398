namespace Orvo.Core;

public static class MutableExtension
{
    /// The promise resolves when the swap has been committed, and rejects if its update function failed.
    public static Promise SwapAndCommit<T>(this IMutable<T> mutable, Func<T, T> updateFunction)
    {
        Promise promise = new();
        Exception? failure = null;
        mutable.Swap(
            value =>
            {
                try
                {
                    return updateFunction(value);
                }
                catch (Exception error)
                {
                    failure = error;
                    throw;
                }
            },
            () =>
            {
                if (failure is null)
                    promise.TryResolve();
                else
                    promise.TryReject(failure);
            });
        return promise;
    }
}
