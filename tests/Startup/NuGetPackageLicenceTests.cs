namespace Tests.StartupTests;

/// <summary>Before publishing, the project checks that it includes the licence of each package.</summary>
public sealed class NuGetPackageLicenceTests
{
    /// <summary>
    /// A package needs a folder with a licence file, or its name in Licences.txt. A file with notices about other software is not enough.
    /// </summary>
    [Fact]
    public void NuGetPackagesWithoutALicenceAreFound()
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
        AddFile("Runtime/LICENSE.TXT", "Copyright");
        AddFile("WithText/license.md", "Copyright");
        AddFile("OnlyNotices/THIRD-PARTY-NOTICES.txt", "Copyright");
        AddFile("Licences.txt", "Another, ByHand\n    Copyright\n");
        Assert.Equal(["OnlyNotices", "ByHand.More"], GamePublisher.FindPackagesWithoutLicence(game));
        Directory.Delete(game, recursive: true);

        void AddFile(string name, string text)
        {
            var path = Path.Combine(game, "licences", name);
            Directory.CreateDirectory(Path.GetDirectoryName(path)!);
            File.WriteAllText(path, text);
        }
    }
}
