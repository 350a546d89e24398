namespace Tamsil;

using Orvo.Core;

// What a tracked action depends on.
public static partial class Reactive
{
    /// <summary>A tracked action, and the observables that its last run has read.</summary>
    private sealed class Context : DynamicDisposable
    {
        private const int MaxRunsInARow = 100;

        private readonly Action _action;
        private readonly Dictionary<object, ObservableRecord> _records = [];
        private bool _isRunning;
        private bool _isOutdated;
        private bool _hasEnded;

        public Context(Action action)
        {
            _action = action;
            OnDispose(EndTracking);
        }

        /// <summary>Runs the action. Changes that it makes to its own observables are handled after the run.</summary>
        public void InvokeAction()
        {
            _isRunning = true;
            try
            {
                for (var runs = 1; ; runs++)
                {
                    _isOutdated = false;
                    RunAction();
                    if (!_isOutdated || _hasEnded)
                        return;
                    if (runs == MaxRunsInARow)
                    {
                        throw new InvalidOperationException(
                            $"A tracked action has changed what it reads {MaxRunsInARow} times in a row.");
                    }
                }
            }
            finally
            {
                _isRunning = false;
            }
        }

        /// <summary>Returns the observable's value, and notes that the current run has read it.</summary>
        public T Register<T>(IObservable<T> observable)
        {
            var value = observable.Value;
            if (_records.TryGetValue(observable, out var record))
                record.WasRead = true;
            else
                _records.Add(observable, new ObservableRecord<T>(observable, value) { WasRead = true });
            return value;
        }

        private void RunAction()
        {
            var outer = _trackingContext;
            _trackingContext = this;
            try
            {
                _action();
            }
            finally
            {
                _trackingContext = outer;
                UpdateSubscriptions();
            }
        }

        /// <summary>Subscribes to what the last run has read, and unsubscribes from everything else. During a run the
        /// subscriptions stay as they are.</summary>
        private void UpdateSubscriptions()
        {
            foreach (var (observable, record) in _records)
            {
                if (!record.WasRead || _hasEnded)
                {
                    record.Unsubscribe(this);
                    _records.Remove(observable);
                }
                else if (!record.IsSubscribed)
                {
                    // The run itself may have changed an observable that it had read before.
                    _isOutdated |= record.CheckForUpdate();
                    record.Subscribe(this);
                }

                record.WasRead = false;
            }
        }

        private void UpdateErased<T>(T value) => UpdateValues();

        /// <summary>Checks all observables, since several can change at once, for which one run is enough.</summary>
        private void UpdateValues()
        {
            var hasChanged = false;
            foreach (var record in _records.Values)
                hasChanged |= record.IsSubscribed && record.CheckForUpdate();
            if (!hasChanged)
                return;
            if (_isRunning)
                _isOutdated = true;
            else
                InvokeAction();
        }

        private void EndTracking()
        {
            _hasEnded = true;
            if (!_isRunning)
                UpdateSubscriptions();
        }

        /// <summary>An observable that the action has read, and its value at that time.</summary>
        private abstract class ObservableRecord
        {
            /// <summary>Whether the observable was read in the current run.</summary>
            public bool WasRead { get; set; }

            public bool IsSubscribed { get; protected set; }

            /// <summary>Updates the known value. Returns whether it has changed.</summary>
            public abstract bool CheckForUpdate();

            public abstract void Subscribe(Context context);

            public abstract void Unsubscribe(Context context);
        }

        private sealed class ObservableRecord<T>(IObservable<T> observable, T knownValue) : ObservableRecord
        {
            private T _knownValue = knownValue;

            public override bool CheckForUpdate()
            {
                var value = observable.Value;
                if (EqualityComparer<T>.Default.Equals(_knownValue, value))
                    return false;
                _knownValue = value;
                return true;
            }

            public override void Subscribe(Context context)
            {
                IsSubscribed = true;
                observable.Subscribe(context.UpdateErased, ObservableSubscription.Cold);
            }

            public override void Unsubscribe(Context context)
            {
                IsSubscribed = false;
                observable.Unsubscribe(context.UpdateErased);
            }
        }
    }
}
