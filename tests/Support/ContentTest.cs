using System.Net;
using Backend;
using Modules.Init;
using Orvo.Remoting;
using Orvo.Remoting.Storage;

namespace Support;

/// <summary>A content server in this process, which records the status of its answers.</summary>
public abstract class ContentTest : StageTest
{
    protected const string Address = "https://content.tirro.example/";

    private readonly string _folder = Directory.CreateTempSubdirectory("content").FullName;

    /// <summary>Packaged files that haven't been requested yet.</summary>
    private readonly HashSet<string> _packaged = [];

    protected ContentTest()
    {
        Directory.CreateDirectory(Path.Combine(_folder, "content"));
        Cloud = new(new(Path.Combine(_folder, "cloud.db"), Path.Combine(_folder, "device"))
        {
            ContentFolder = Path.Combine(_folder, "content"),
        });
        NetworkResource.CreateClient = timeout =>
            new(new Recorder(Cloud.Web.CreateClient(timeout), this)) { Timeout = timeout };
        ServiceManager.AddRecipe<IStagingConfiguration>(() => new StagingConfiguration());
        AddServices();
        ServiceManager.Initialize();
    }

    protected Cloud Cloud { get; }

    /// <summary>The status codes in order, with 0 for failed requests.</summary>
    protected List<int> Answers { get; } = [];

    protected virtual void AddServices() { }

    protected override void End()
    {
        Cloud.Dispose();
        Directory.Delete(_folder, recursive: true);
    }

    protected void Serve(string path, string text) => Serve(path, System.Text.Encoding.UTF8.GetBytes(text));

    protected void Serve(string path, byte[] bytes)
    {
        lock (_packaged)
            _packaged.Remove(path);
        File.WriteAllBytes(PlaceOf(path), bytes);
    }

    /// <summary>Serves a packaged file. It is copied on the first request, because most songs are large and never
    /// requested.</summary>
    protected void ServePackaged(string path)
    {
        lock (_packaged)
            _packaged.Add(path);
    }

    protected T Wait<T>(Promise<T> promise)
    {
        Host.WaitUntil(() => !promise.IsPending);
        // What was read is stored in the frame after.
        Host.Step(2);
        return promise.Value;
    }

    protected Exception Fails<T>(Promise<T> promise)
    {
        Host.WaitUntil(() => !promise.IsPending);
        return promise.Error ?? throw new InvalidOperationException("It did not fail.");
    }

    /// <summary>Creates a provider like a newly started program.</summary>
    protected OfflineAssetProvider Provider(
        OfflineAssetProvider.Strategy strategy, long limit = 1_000_000, int hours = 72, int retries = 0,
        string name = "Pages") => new(
        name, Address, strategy, limit, TimeSpan.FromHours(hours), deleteExpired: false,
        automaticallyDecompressGz: true, enableEtags: true, TimeSpan.FromSeconds(1), retries);

    private string PlaceOf(string path)
    {
        var file = Path.Combine(_folder, "content", path);
        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        return file;
    }

    private void Unpack(string path)
    {
        lock (_packaged)
        {
            if (_packaged.Remove(path))
                File.Copy(Path.Combine(Folders.Packaged, path), PlaceOf(path), true);
        }
    }

    private sealed class Recorder(HttpClient client, ContentTest test) : HttpMessageHandler
    {
        protected override async Task<HttpResponseMessage> SendAsync(
            HttpRequestMessage request, CancellationToken cancellation)
        {
            test.Unpack(request.RequestUri?.AbsolutePath.TrimStart('/') ?? "");
            using HttpRequestMessage copy = new(request.Method, request.RequestUri);
            foreach (var (name, values) in request.Headers)
                copy.Headers.TryAddWithoutValidation(name, values);
            var status = default(HttpStatusCode);
            try
            {
                var answer = await client.SendAsync(copy, cancellation);
                status = answer.StatusCode;
                return answer;
            }
            finally
            {
                lock (test.Answers)
                    test.Answers.Add((int)status);
            }
        }
    }
}
