/*
 * Lays out a small published game in a temporary folder, with a deps.json and a licenses folder,
 * and checks which of its packages GamePublisher reports as lacking a license.
 */
namespace Tests.StartupTests;

public sealed class NuGetPackageLicenseTests
{
    /// <summary>A package needs a license file or an entry in Licenses.txt. Notices about other software are not enough.</summary>
    [Fact]
    public void NuGetPackagesWithoutALicenseAreFound()
    {
        var game = Directory.CreateTempSubdirectory("ribbonroom").FullName;
        File.WriteAllText(
            Path.Combine(game, "RibbonRoom.deps.json"),
            """
            {"libraries": {
              "Game/1.0": {"type": "project"},
              "runtimepack.Runtime/10.0": {"type": "runtimepack"},
              "WithText/1.0": {"type": "package"},
              "OnlyNotices/1.0": {"type": "package"},
              "ByHand/1.0": {"type": "package"},
              "ByHand.More/1.0": {"type": "package"}
            }}
            """
        );
        // The folder is called Runtime although the library is runtimepack.Runtime, and the
        // library is not expected in the result.
        AddFile("Runtime/LICENSE.TXT", "Copyright");
        AddFile("WithText/license.md", "Copyright");
        AddFile("OnlyNotices/THIRD-PARTY-NOTICES.txt", "Copyright");
        // ByHand stands after a comma, so each name in the list counts. It must match whole:
        // ByHand.More is still reported.
        AddFile("Licenses.txt", "Another, ByHand\n    Copyright\n");
        Assert.Equal(["OnlyNotices", "ByHand.More"], GamePublisher.FindPackagesWithoutLicense(game));
        Directory.Delete(game, recursive: true);

        void AddFile(string name, string text)
        {
            var path = Path.Combine(game, "licenses", name);
            Directory.CreateDirectory(Path.GetDirectoryName(path)!);
            File.WriteAllText(path, text);
        }
    }
}
