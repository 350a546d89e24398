namespace Backend;

/// <summary>Limits how much memory all HTTP answers in progress take together, and how slowly an answer may
/// come.</summary>
internal sealed class DownloadLimit(TimeProvider time, long maxBytes)
{
    /// <summary>The slowest allowed average, in bytes per second.</summary>
    private const int MinRate = 2048;

    /// <summary>How long an answer may take in addition to what its length allows.</summary>
    private static readonly TimeSpan GracePeriod = TimeSpan.FromSeconds(30);

    private long _bufferedBytes;

    /// <summary>Wraps the body of an answer in a stream that counts what is read. The bytes count until the stream is
    /// closed. Reading throws if a limit is exceeded.</summary>
    public Stream Watch(Stream body) => new Body(this, body);

    public async Task<HttpContent> Watch(HttpContent content, CancellationToken cancellation)
    {
        StreamContent watched = new(Watch(await content.ReadAsStreamAsync(cancellation).ConfigureAwait(false)));
        foreach (var (name, values) in content.Headers)
            watched.Headers.TryAddWithoutValidation(name, values);
        return watched;
    }

    private sealed class Body(DownloadLimit limit, Stream inner) : Stream
    {
        private readonly long _start = limit.Time.GetTimestamp();
        private long _length;

        public override bool CanRead => true;
        public override bool CanSeek => false;
        public override bool CanWrite => false;
        public override long Length => throw new NotSupportedException();

        public override long Position
        {
            get => _length;
            set => throw new NotSupportedException();
        }

        public override int Read(byte[] buffer, int offset, int count) => Count(inner.Read(buffer, offset, count));

        public override async ValueTask<int> ReadAsync(Memory<byte> buffer, CancellationToken cancellation = default) =>
            Count(await inner.ReadAsync(buffer, cancellation).ConfigureAwait(false));

        public override Task<int> ReadAsync(byte[] buffer, int offset, int count, CancellationToken cancellation) =>
            ReadAsync(buffer.AsMemory(offset, count), cancellation).AsTask();

        public override void Flush() { }

        public override long Seek(long offset, SeekOrigin origin) => throw new NotSupportedException();

        public override void SetLength(long value) => throw new NotSupportedException();

        public override void Write(byte[] buffer, int offset, int count) => throw new NotSupportedException();

        protected override void Dispose(bool disposing)
        {
            if (disposing)
            {
                Interlocked.Add(ref limit._bufferedBytes, -Interlocked.Exchange(ref _length, 0));
                inner.Dispose();
            }

            base.Dispose(disposing);
        }

        private int Count(int arrived)
        {
            _length += arrived;
            if (Interlocked.Add(ref limit._bufferedBytes, arrived) > limit.MaxBytes)
            {
                throw new HttpIOException(
                    HttpRequestError.ConfigurationLimitExceeded,
                    $"All answers together are larger than {limit.MaxBytes} bytes.");
            }

            if (arrived > 0
                && limit.Time.GetElapsedTime(_start) > GracePeriod + TimeSpan.FromSeconds(_length / MinRate))
            {
                throw new HttpIOException(
                    HttpRequestError.Unknown, $"The answer comes with less than {MinRate} bytes per second.");
            }

            return arrived;
        }
    }

    private TimeProvider Time => time;

    private long MaxBytes => maxBytes;
}
