namespace Tamsil;

using Orvo.Core;

public static partial class Reactive
{
    /// <summary>One tracked action and what its last run has read.</summary>
    private sealed class Context : DynamicDisposable
    {
        private const int MaxRunsInARow = 100;

        private readonly Action _invokeAgain;
        private readonly Dictionary<object, ObservableRecord> _trackingDict = [];
        private bool _isRunning;
        private bool _isOutdated;
        private bool _hasEnded;

        public Context(Action invokeAgain)
        {
            _invokeAgain = invokeAgain;
            OnDispose(End);
        }

        /// <summary>What a run changes for itself has its turn after the run.</summary>
        public void InvokeAction()
        {
            _isRunning = true;
            try
            {
                for (var runs = 1; ; runs++)
                {
                    _isOutdated = false;
                    Run();
                    if (!_isOutdated || _hasEnded)
                        return;
                    if (runs == MaxRunsInARow)
                        throw new InvalidOperationException("A tracked action changes what it reads, without end.");
                }
            }
            finally
            {
                _isRunning = false;
            }
        }

        public T Register<T>(IObservable<T> observable)
        {
            var value = observable.Value;
            if (_trackingDict.TryGetValue(observable, out var record))
                record.IsReached = true;
            else
                _trackingDict.Add(observable, new ObservableRecord<T>(observable, value) { IsReached = true });
            return value;
        }

        private void Run()
        {
            var outer = _trackingContext;
            _trackingContext = this;
            try
            {
                _invokeAgain();
            }
            finally
            {
                _trackingContext = outer;
                Sweep();
            }
        }

        /// <summary>Subscriptions change only between runs.</summary>
        private void Sweep()
        {
            foreach (var (observable, record) in _trackingDict)
            {
                if (!record.IsReached || _hasEnded)
                {
                    record.Unsubscribe(this);
                    _trackingDict.Remove(observable);
                }
                else if (!record.IsSubscribed)
                {
                    // The run itself may have changed what it had read before.
                    _isOutdated |= record.CheckForUpdate();
                    record.Subscribe(this);
                }

                record.IsReached = false;
            }
        }

        private void UpdateErased<T>(T value) => UpdateValues();

        /// <summary>Looks at all of them: one batch may have changed several, and one run is enough for
        /// those.</summary>
        private void UpdateValues()
        {
            var hasChanged = false;
            foreach (var record in _trackingDict.Values)
                hasChanged |= record.IsSubscribed && record.CheckForUpdate();
            if (!hasChanged)
                return;
            if (_isRunning)
                _isOutdated = true;
            else
                InvokeAction();
        }

        private void End()
        {
            _hasEnded = true;
            if (!_isRunning)
                Sweep();
        }

        private abstract class ObservableRecord
        {
            /// <summary>Read in the present run.</summary>
            public bool IsReached { get; set; }

            public bool IsSubscribed { get; protected set; }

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
