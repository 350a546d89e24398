/*
 * Writes small packages to a temporary folder and checks what Notice.Write makes of them: a notice
 * with all required texts, or a FormatException. CreatePackage writes the nuspec, Package.Of takes
 * the path it returns, and Kept supplies the text for a package that brings none. The test
 * framework creates an instance for each case, so each has its own folder, which Dispose deletes.
 */
using Notices;

namespace ContentBuilder.Tests;

/// <summary>Every package comes with the licence texts that it requires.</summary>
public sealed class NoticesTests : IDisposable
{
    /// <summary>
    /// The text is tied to MIT. The same package under GPL-3.0-only is therefore rejected below,
    /// although its name matches.
    /// </summary>
    private static readonly KeptText[] Kept = [new(["Silent"], "MIT", "Copyright Somebody")];

    private readonly string _folder = Directory.CreateTempSubdirectory().FullName;

    public void Dispose() => Directory.Delete(_folder, recursive: true);

    [Fact]
    public void UsesTheLicenceTextOfThePackageOrOurOwn()
    {
        var talking = CreatePackage("Talking", "Apache-2.0");
        File.WriteAllText(Path.Combine(_folder, "Talking", "LICENSE.md"), "Copyright Talker");
        File.WriteAllText(Path.Combine(_folder, "Talking", "ThirdPartyNotices.txt"), "Contains a parrot");
        var notice = Notice.Write([Package.Of(CreatePackage("Silent", "MIT")), Package.Of(talking)], Kept);
        Assert.Contains("Silent 1.2 (MIT)", notice);
        Assert.All(
            ["Copyright Somebody", "Copyright Talker", "Contains a parrot"], text => Assert.Contains(text, notice));
    }

    [Theory]
    [InlineData("Unknown", "MIT", "Unknown 1.2 is delivered and brings no text")]
    [InlineData("Silent", "GPL-3.0-only", "now names the licence GPL-3.0-only")]
    public void RejectsAPackageWithoutALicenceText(string name, string licence, string message)
    {
        var package = Package.Of(CreatePackage(name, licence));
        Assert.Contains(message, Assert.Throws<FormatException>(() => Notice.Write([package], Kept)).Message);
    }

    /// <summary>Creates a package with a file, and returns that file's path.</summary>
    private string CreatePackage(string name, string licence)
    {
        var package = Directory.CreateDirectory(Path.Combine(_folder, name)).FullName;
        File.WriteAllText(Path.Combine(package, name + ".nuspec"),
            $"<package><metadata><id>{name}</id><version>1.2</version>"
            + $"<license>{licence}</license></metadata></package>");
        // Neither the lib folder nor the assembly exists. The nuspec lies three levels above this
        // path.
        return Path.Combine(package, "lib", "net10.0", name + ".dll");
    }
}
