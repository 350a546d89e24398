using Orvo.Core.Cursor;

namespace Orvo.Core;

public static class MutableExtension
{
    /// <summary>Changes the value. The promise resolves when the change has taken effect, and rejects if the update has
    /// failed or was never applied.</summary>
    public static Promise SwapAndCommit<T>(this IMutable<T> mutable, Func<T, T> updateFunction)
    {
        Promise promise = new();
        var isReached = false;
        // This stays if the update is never called, because the cursor finds no element.
        Exception? failure = new InvalidCursorException();
        try
        {
            mutable.Swap(Update, Complete);
        }
        catch
        {
            // Observables without a batch throw the exception with which the promise is already rejected.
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

        // Changes that are made by an update are applied in the next pass, but complete with this one.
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
