using Orvo.Core.Cursor;

namespace Orvo.Core;

public static class MutableExtension
{
    /// <summary>The promise resolves when the swap has been committed, and rejects if the update failed or was never
    /// reached.</summary>
    public static Promise SwapAndCommit<T>(this IMutable<T> mutable, Func<T, T> updateFunction)
    {
        Promise promise = new();
        var isReached = false;
        Exception? failure = new InvalidCursorException();
        try
        {
            mutable.Swap(Update, Complete);
        }
        catch
        {
            // An observable without a batch throws what the promise has told by now.
            if (!promise.IsRejected)
                throw;
        }

        return promise;

        T Update(T value)
        {
            isReached = true;
            try
            {
                var updated = updateFunction(value);
                failure = null;
                return updated;
            }
            catch (Exception error)
            {
                failure = error;
                throw;
            }
        }

        // What an update of a pass swaps has its turn in the next pass, but completes with this one.
        void Complete()
        {
            if (isReached)
                Settle();
            else
                mutable.Swap(static value => value, Settle);
        }

        void Settle()
        {
            if (failure is null)
                promise.TryResolve();
            else
                promise.TryReject(failure);
        }
    }
}
