/*
 * Moves files out of the packs that use them and checks that the content check reports each
 * reference that now leads to a pack the player may lack. The moves are made together on one host
 * and checked once, so the expected messages must fit the combined result. A move without a fault
 * stands for a pair of packs that may share files.
 */
namespace Tests.PacksTests;

public sealed class BorrowedThingsTests
{
    private const string Look = "board_event_eventdata_10200",
        Board = "board_event_boarddata_10200",
        Party = "feature_109",
        Album = "postcards";

    /// <summary>A player fetches only the packs that she needs.</summary>
    [Fact]
    public void WhatAPackHasOnlyFromAnotherIsNamed()
    {
        // Messages name the file that refers to the moved one, and these two are named repeatedly.
        const string Event = $"{Look}/content/events/10200/event.json",
            Cells = $"{Board}/content/events/10200/board.json";
        (string Pack, string File, string Other, string? Fault)[] moves =
        [
            (Look, "art/events/bakery/icon.svg", Party, $"{Look}/content/figures/bakery-icon.json: picture events/bakery/icon"),
            (Look, "art/events/bakery/curtain-left.svg", Party, $"{Event}: CurtainLeft: picture events/bakery/curtain-left"),
            (Look, "art/items/10203_7.svg", Album, $"{Cells}: picture items/10203_7"),
            (Look, "content/texts/en/bakery.json", Album, $"{Cells}: table of texts Feature_10200"),
            (
                Board,
                "content/events/10200/tune.json",
                Party,
                $"{Cells}: BoardConfigurableUIData.GameplaySound.Clip: sound events/10200/tune"
            ),
            (Party, "art/challenge/kites.svg", Look, $"{Party}/content/challenge/kites-concepts.json: picture challenge/kites"),
            (
                Album,
                "content/texts/en/postcards.json",
                Party,
                $"{Album}/content/albums/postcards.json: TextTable: table of texts Postcards"
            ),
            // The two of a board event always come together.
            (Look, "art/events/bakery/header.svg", Board, null),
        ];
        using var host = new PackHost();
        foreach (var pack in (string[])[Look, Board, Party, Album])
            host.PutProjectPack(pack);
        // Copies the file into the other pack before taking it from its own, so it still exists
        // but in the wrong place.
        foreach (var (pack, file, other, _) in moves)
            host.Put(other, file, File.ReadAllText(Path.Combine(ProjectPacks.RootFolder, pack, file))).Take(pack, file);

        // Both sides are sorted because the order of the findings does not matter. An unexpected
        // finding fails the test just as a missing one does.
        Assert.Equal(
            moves
                .Where(move => move.Fault != null)
                .Select(move => $"packs/{move.Fault} is in another pack, which players may not have")
                .Order(),
            ContentCheck.FindReferencesToOtherPacks(host.Packs).Order()
        );
    }
}
