/*
 * Verifies that the content check finds references from one pack to a file in another. It copies
 * four real packs of the project into a temporary host, moves one file after another into a
 * different pack and compares the reported errors with those listed for the moves. The packs are
 * never published, because the check works on their folders.
 */
namespace Tests.PacksTests;

public sealed class ContentPackDependencyTests
{
    /// <summary>The first two packs belong to the same board event.</summary>
    private const string ThemePackLabel = "board_event_eventdata_10200",
        BoardPackLabel = "board_event_boarddata_10200",
        PartyPackLabel = "feature_109",
        AlbumPackLabel = "postcards";

    /// <summary>Players download only the packs that they need.</summary>
    [Fact]
    public void ContentChecksReportAFileThatAPackUsesFromAnotherPack()
    {
        // Both constants are paths of files that contain references. An error begins with the file
        // that refers to something and then names what it cannot reach, so several moves share
        // these beginnings.
        const string Event = $"{ThemePackLabel}/content/events/10200/event.json",
            Cells = $"{BoardPackLabel}/content/events/10200/board.json";
        (string Pack, string File, string OtherPack, string? Error)[] moves =
        [
            (
                ThemePackLabel,
                "art/events/bakery/icon.svg",
                PartyPackLabel,
                $"{ThemePackLabel}/content/figures/bakery-icon.json: picture events/bakery/icon"
            ),
            (
                ThemePackLabel,
                "art/events/bakery/curtain-left.svg",
                PartyPackLabel,
                $"{Event}: CurtainLeft: picture events/bakery/curtain-left"
            ),
            (ThemePackLabel, "art/items/10203_7.svg", AlbumPackLabel, $"{Cells}: picture items/10203_7"),
            (ThemePackLabel, "content/texts/en/bakery.json", AlbumPackLabel, $"{Cells}: table of texts Feature_10200"),
            (
                BoardPackLabel,
                "content/events/10200/tune.json",
                PartyPackLabel,
                $"{Cells}: BoardConfigurableUIData.GameplaySound.Clip: sound events/10200/tune"
            ),
            (
                PartyPackLabel,
                "art/challenge/kites.svg",
                ThemePackLabel,
                $"{PartyPackLabel}/content/challenge/kites-concepts.json: picture challenge/kites"
            ),
            (
                AlbumPackLabel,
                "content/texts/en/postcards.json",
                PartyPackLabel,
                $"{AlbumPackLabel}/content/albums/postcards.json: TextTable: table of texts Postcards"
            ),
            // The two packs of a board event are always downloaded together.
            (ThemePackLabel, "art/events/bakery/header.svg", BoardPackLabel, null),
        ];
        using var host = new ContentPackHost();
        foreach (var pack in (string[])[ThemePackLabel, BoardPackLabel, PartyPackLabel, AlbumPackLabel])
            host.AddPackFromProject(pack);
        // The text is read from the project and not from the host, so a move does not depend on
        // the moves before it. Adding the file to the other pack and removing it from its own
        // keeps it available somewhere, which makes this a wrong reference and not a missing file.
        foreach (var (pack, file, otherPack, _) in moves)
            host.AddFile(otherPack, file, File.ReadAllText(Path.Combine(ContentPackWriter.ParentFolderOfPacks, pack, file)))
                .RemoveFile(pack, file);

        // A move without an error adds no expectation. Eight files are moved and seven errors are
        // expected.
        var expectedErrors = moves
            .Where(move => move.Error != null)
            .Select(move => $"packs/{move.Error} is in another pack, which players may not have");
        // Both sides are sorted because the order of the errors does not matter. The comparison is
        // exact, so an error for the two packs of the same event would also fail the test.
        Assert.Equal(expectedErrors.Order(), ContentCheckRunner.FindReferencesToOtherContentPacks(host.PackFolderPaths).Order());
    }
}
