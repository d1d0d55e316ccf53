/*
 * Writes a dependency list and some licence files to a temporary folder and checks which packages
 * GamePublisher reports as having no licence there.
 */
namespace Tests.StartupTests;

/// <summary>The check before publishing that the licence of each package is included.</summary>
public sealed class LicenceTests
{
    [Fact]
    public void PackagesWithoutALicenceAreFound()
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
        foreach (
            var file in (string[])["Runtime/LICENSE.TXT", "WithText/license.md", "OnlyNotices/THIRD-PARTY-NOTICES.txt", "Licences.txt"]
        )
        {
            var path = Path.Combine(game, "licences", file);
            Directory.CreateDirectory(Path.GetDirectoryName(path)!);
            File.WriteAllText(path, "Another, ByHand\n    Copyright\n");
        }
        // WithText passes although its file name is in lower case, and ByHand passes because the
        // text names it. A file of notices is not enough for OnlyNotices, and the entry for ByHand
        // does not cover ByHand.More. The project is not reported, although it has no licence
        // file.
        Assert.Equal(["OnlyNotices", "ByHand.More"], GamePublisher.FindPackagesWithoutLicence(game));
        Directory.Delete(game, recursive: true);
    }
}
