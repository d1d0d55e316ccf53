/*
 * Writes two small diaries and changed copies of them under "now", then checks how
 * SnapshotDiff.FindChangedLines sums up the differences over the whole folder.
 */
namespace Tests.DiariesTests;

public sealed class ChangedLinesTests
{
    [Fact]
    public void ACaptionThatManyPassagesTellOfIsOneChange()
    {
        var folder = Directory.CreateTempSubdirectory("ribbonroom").FullName;
        Directory.CreateDirectory(Path.Combine(folder, "now"));
        foreach (var passage in (string[])["home", "board"])
        {
            File.WriteAllText(
                Path.Combine(folder, $"{passage}.txt"),
                $"# {passage}\n  saved Board: Coin+ Gem\n  + Caption Makeover\n  heard Pop\n  heard Pop\n"
            );
            File.WriteAllText(
                Path.Combine(folder, "now", $"{passage}.txt"),
                $"# {passage}\n  saved Board: Coin+ Energy Gem\n  heard Pop\n  + Caption Makeovers\n  heard Pop\n"
            );
        }
        // One more sound in a single passage, so the last expected line counts 1 and not 2.
        File.AppendAllText(Path.Combine(folder, "now", "home.txt"), "  heard Pop\n");
        // It has no counterpart outside "now", and adds nothing to the expected list.
        File.WriteAllText(Path.Combine(folder, "now", "new passage.txt"), "# new\n");

        // Lines that have only changed places are not told, and of the longer saved line only the
        // added Energy is. Gone comes before new.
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
}
