/*
 * Moves files that a pack of the project uses into another pack and expects the content check to
 * report each broken reference, but none between the two packs of one board event. One table
 * drives the test: a row names the pack that loses a file, the file, the pack that gains it and
 * the error that must follow. The moves are all made first, and the check then runs once over the
 * result.
 */
namespace Tests.PacksTests;

public sealed class PackDependencyTests
{
    /// <summary>The labels of packs. The first two belong to the same board event.</summary>
    private const string Theme = "board_event_eventdata_10200",
        Board = "board_event_boarddata_10200",
        Party = "feature_109",
        Album = "postcards";

    /// <summary>Players download only the packs that they need, so a pack must not depend on another one.</summary>
    [Fact]
    public void ContentChecksReportAFileThatAPackUsesFromAnotherPack()
    {
        const string Event = $"{Theme}/content/events/10200/event.json",
            Cells = $"{Board}/content/events/10200/board.json";
        (string Pack, string File, string OtherPack, string? Error)[] moves =
        [
            (Theme, "art/events/bakery/icon.svg", Party, $"{Theme}/content/figures/bakery-icon.json: picture events/bakery/icon"),
            (Theme, "art/events/bakery/curtain-left.svg", Party, $"{Event}: CurtainLeft: picture events/bakery/curtain-left"),
            (Theme, "art/items/10203_7.svg", Album, $"{Cells}: picture items/10203_7"),
            (Theme, "content/texts/en/bakery.json", Album, $"{Cells}: table of texts Feature_10200"),
            (
                Board,
                "content/events/10200/tune.json",
                Party,
                $"{Cells}: BoardConfigurableUIData.GameplaySound.Clip: sound events/10200/tune"
            ),
            (Party, "art/challenge/kites.svg", Theme, $"{Party}/content/challenge/kites-concepts.json: picture challenge/kites"),
            (
                Album,
                "content/texts/en/postcards.json",
                Party,
                $"{Album}/content/albums/postcards.json: TextTable: table of texts Postcards"
            ),
            // The two packs of a board event are always downloaded together.
            (Theme, "art/events/bakery/header.svg", Board, null),
        ];
        using var host = new PackHost();
        foreach (var pack in (string[])[Theme, Board, Party, Album])
            host.AddProjectPack(pack);
        // The text is read from the project's folder and not from the host's copy, so no row
        // depends on the moves before it.
        foreach (var (pack, file, otherPack, _) in moves)
            host.AddFile(otherPack, file, File.ReadAllText(Path.Combine(ProjectPacks.RootFolder, pack, file))).RemoveFile(pack, file);

        // A row without an error adds nothing here, so an error that its move caused would be one
        // too many and fail the comparison.
        var expectedErrors = moves
            .Where(move => move.Error != null)
            .Select(move => $"packs/{move.Error} is in another pack, which players may not have");
        Assert.Equal(expectedErrors.Order(), ContentCheck.FindReferencesToOtherPacks(host.Packs).Order());
    }
}
