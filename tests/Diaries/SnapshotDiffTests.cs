/*
 * Checks how SnapshotDiff.FindChangedLines summarizes the differences between old snapshots in a
 * folder and new ones of the same name in its subfolder "now". Each test builds such a folder in a
 * temporary directory, compares the returned lines and deletes the folder.
 */
namespace Tests.DiariesTests;

public sealed class SnapshotDiffTests
{
    [Fact]
    public void TheSameChangeInSeveralSnapshotsIsListedOnceWithItsCount()
    {
        // The new snapshots are in the subfolder "now".
        var folder = Directory.CreateTempSubdirectory("ribbonroom").FullName;
        Directory.CreateDirectory(Path.Combine(folder, "now"));
        // Both snapshots get the word "Energy" and a changed caption. The first sound moves up, which is not a change. "home" also gets a
        // third sound.
        foreach (var snapshot in (string[])["home", "board"])
        {
            File.WriteAllText(
                Path.Combine(folder, $"{snapshot}.txt"),
                $"# {snapshot}\n  saved Board: Coin+ Gem\n  + Caption Makeover\n  heard Pop\n  heard Pop\n"
            );
            File.WriteAllText(
                Path.Combine(folder, "now", $"{snapshot}.txt"),
                $"# {snapshot}\n  saved Board: Coin+ Energy Gem\n  heard Pop\n  + Caption Makeovers\n  heard Pop\n"
            );
        }
        // Gives "home" three equal lines against two before, so one of them is expected as new
        // with a count of 1.
        File.AppendAllText(Path.Combine(folder, "now", "home.txt"), "  heard Pop\n");

        // The order of the lines is checked too. For the saved board, just the added word "Energy"
        // is expected after the unchanged start of the line, not the whole list.
        Assert.Equal(
            [
                "   2 x gone + Caption Makeover",
                "   2 x new  saved Board: Energy",
                "   2 x new  + Caption Makeovers",
                "   1 x new  heard Pop",
            ],
            SnapshotDiff.FindChangedLines(folder)
        );
        Directory.Delete(folder, recursive: true);
    }

    [Fact]
    public void ASnapshotWithoutAnOldVersionIsNotListed()
    {
        // The folder itself stays without a snapshot, so the new one has no counterpart.
        var folder = Directory.CreateTempSubdirectory("ribbonroom").FullName;
        Directory.CreateDirectory(Path.Combine(folder, "now"));
        File.WriteAllText(Path.Combine(folder, "now", "new snapshot.txt"), "# new\n");
        Assert.Empty(SnapshotDiff.FindChangedLines(folder));
        Directory.Delete(folder, recursive: true);
    }
}
