namespace Orvo.Remoting.Storage;

/// <summary>The video lesson of a strumming pattern, and its time signature.</summary>
public sealed record StrumInfo(string strumId, string title, string videoUrl, int beats = 4, int beatType = 4);

/// <summary>Finds the video lesson of a strumming pattern.</summary>
public sealed class StrumTutorialProvider(params IReadOnlyList<StrumInfo> strumTutorials)
{
    public StrumInfo? StrumInfoFromStrumId(string? strumId) => Find(s => s.strumId, strumId);

    public StrumInfo? StrumInfoFromUrl(string? videoUrl) => Find(s => s.videoUrl, videoUrl);

    private StrumInfo? Find(Func<StrumInfo, string> member, string? value) =>
        strumTutorials.FirstOrDefault(s => string.Equals(member(s), value, StringComparison.OrdinalIgnoreCase));
}
