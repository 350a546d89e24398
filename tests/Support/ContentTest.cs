using System.Net;
using Backend;
using Modules.Init;
using Orvo.Remoting;
using Orvo.Remoting.Storage;

namespace Support;

/// <summary>Tests downloads from a content server in this process, and records the status of each answer.</summary>
public abstract class ContentTest : StageTest
{
    protected const string ContentAddress = "https://content.tirro.example/";

    private readonly string _folder = Directory.CreateTempSubdirectory("content").FullName;

    /// <summary>Files of the application that no request has copied to the server's folder yet.</summary>
    private readonly HashSet<string> _packagedFiles = [];

    protected ContentTest()
    {
        Directory.CreateDirectory(Path.Combine(_folder, "content"));
        Cloud = new(new(Path.Combine(_folder, "cloud.db"), Path.Combine(_folder, "device"))
        {
            ContentFolder = Path.Combine(_folder, "content"),
        });
        NetworkResource.CreateClient = timeout =>
            new(new StatusRecorder(Cloud.Web.CreateClient(timeout), this)) { Timeout = timeout };
        ServiceManager.AddRecipe<IStagingConfiguration>(() => new StagingConfiguration());
        AddServices();
        ServiceManager.Initialize();
    }

    protected Cloud Cloud { get; }

    /// <summary>The HTTP statuses of all answers in order; 0 for a request that failed.</summary>
    protected List<int> Statuses { get; } = [];

    protected virtual void AddServices() { }

    protected override void CleanUp()
    {
        Cloud.Dispose();
        Directory.Delete(_folder, recursive: true);
    }

    protected void Serve(string path, string text) => Serve(path, System.Text.Encoding.UTF8.GetBytes(text));

    protected void Serve(string path, byte[] bytes)
    {
        lock (_packagedFiles)
            _packagedFiles.Remove(path);
        File.WriteAllBytes(GetServedFile(path), bytes);
    }

    /// <summary>Serves a file that comes with the application. It is copied by the first request for it, since most
    /// songs are large and never requested.</summary>
    protected void ServePackaged(string path)
    {
        lock (_packagedFiles)
            _packagedFiles.Add(path);
    }

    protected T Wait<T>(Promise<T> promise)
    {
        Host.WaitUntil(() => !promise.IsPending);
        // The content is stored one frame after it was read.
        Host.Step(2);
        return promise.Value;
    }

    protected Exception WaitForError<T>(Promise<T> promise)
    {
        Host.WaitUntil(() => !promise.IsPending);
        return promise.Error ?? throw new InvalidOperationException("It did not fail.");
    }

    /// <summary>Creates a provider that knows only what is on the disk, as after a restart.</summary>
    protected OfflineAssetProvider CreateProvider(
        OfflineAssetProvider.Strategy strategy, long limit = 1_000_000, int hours = 72, int retries = 0,
        string name = "Pages") => new(
        name, ContentAddress, strategy, limit, TimeSpan.FromHours(hours), deleteExpired: false,
        automaticallyDecompressGz: true, enableEtags: true, TimeSpan.FromSeconds(1), retries);

    private string GetServedFile(string path)
    {
        var file = Path.Combine(_folder, "content", path);
        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        return file;
    }

    private void Unpack(string path)
    {
        lock (_packagedFiles)
        {
            if (_packagedFiles.Remove(path))
                File.Copy(Path.Combine(Folders.Packaged, path), GetServedFile(path), true);
        }
    }

    private sealed class StatusRecorder(HttpClient client, ContentTest test) : HttpMessageHandler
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
                lock (test.Statuses)
                    test.Statuses.Add((int)status);
            }
        }
    }
}
