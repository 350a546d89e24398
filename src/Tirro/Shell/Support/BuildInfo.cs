namespace Modules.BuildAutomation;

/// <summary>The version and the commit of this build, from a file that the build writes.</summary>
public sealed record BuildInfo(
    string Version = "1.0", string BuildNumber = "1", string IncrementalBuildNumber = "1", string GitHash = "000000")
{
    public const string FileName = "BuildInfo";
    public const string FileType = ".json";

    public string FullInfo => IncrementalBuildNumber.Length == 0
        ? $"{Version} ({BuildNumber}) {GitHash}"
        : $"{Version} ({BuildNumber}/{IncrementalBuildNumber}) {GitHash}";

    /// <summary>The version, build and commit in a form that suits file names.</summary>
    public string BuildSuffix =>
        $"{Version}-{BuildNumber}-{GitHash}{(IncrementalBuildNumber.Length == 0 ? "" : "-" + IncrementalBuildNumber)}";

    public static BuildInfo Load()
    {
        if (Stage.Running.Resources.FindText(FileName + FileType) is { } text)
            return JsonRecord.FromJson<BuildInfo>(JsonNode.Parse(text)) ?? new();
        Log.Error("BuildInfo file is missing, using placeholder values.");
        return new();
    }
}
