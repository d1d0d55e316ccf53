/*
 * Records snapshots of what the player does from the home screen without an event: collecting gems
 * in the item album, choosing a leaderboard name, claiming a mail and answering the rating
 * question. Each test gets its game from StartOnHomeScreen and hands it to a FeatureScenario,
 * which performs a step, waits until the game is idle and adds an entry. Before the final
 * comparison the scenario also restarts the game twice, so the snapshots show what was saved as
 * well.
 */
using Tests.TasksTests;
using static Tests.ItemCodes;

namespace Tests.FeaturesTests;

// Tests features that are on the home screen on any day.
public sealed partial class FeatureScenarioTests
{
    [FactWithGameFonts]
    public void CollectingGemsInTheItemAlbumMatchesItsSnapshot()
    {
        using var game = StartOnHomeScreen("");
        var album = ItemCollectionHandler.Current!;
        // The items are spread over two pages, so that gems must also be claimable after a change
        // of the tab.
        ItemInfo[] itemsOnFirstPage = [new(ItemSetIDs.MakeUp, 9), new(ItemCodes.PhotoSetId, 2)];
        ItemInfo itemOnSecondPage = new(ItemSetIDs.WonderChest, 1);
        // The gems are marked before the scenario exists, so they are already part of its first
        // entry, "before".
        foreach (var item in itemsOnFirstPage.Append(itemOnSecondPage))
            album.TryMarkGemClaimable(item);
        new FeatureScenario(game)
            .Tap("AlbumButton")
            .Tap("ClaimGemButton")
            .PerformActionAndRecord("look on", () => game.RunFor(4))
            .Tap("ClaimGemButton")
            .PerformActionAndRecord("the other page", () =>
                game.TapNode(PopupManager.FindActivePopup<ItemCollectionPopup>()!.TabBar.buttons[1].Node)
            )
            .Tap("ClaimGemButton")
            .PressEscape()
            // This photo is visible only after scrolling.
            .PerformActionAndRecord("another find", () => album.TryMarkGemClaimable(new(ItemCodes.PhotoSetId, 3)))
            .Tap("AlbumButton")
            .PerformActionAndRecord("up the page", () => game.ScrollWheel("px:560,1300", 60))
            .PerformActionAndRecord("and down", () => game.ScrollWheel("px:560,1300", -60))
            .CompareWithSnapshot("Album");
    }

    [FactWithGameFonts]
    public void ChangingTheNameOnTheLeaderboardMatchesItsSnapshot()
    {
        // The feature name is enabled before the game starts, which is why it is passed here and
        // not set later.
        using var game = StartOnHomeScreen("Leaderboard");
        new FeatureScenario(game)
            .Tap("TrophyButton")
            .Tap("ChangeNamePopup/NameField")
            .PerformActionAndRecord("a name that somebody has", () => EnterName("mei_saturn"))
            .Tap("ChangeNamePopup/NameField")
            .PerformActionAndRecord("one that nobody has", () => EnterName("Rosie77"))
            .Tap("CountryTab")
            .PerformActionAndRecord("up the list", () => game.ScrollWheel("px:560,1300", 30))
            .Tap("WorldTab")
            .PressEscape()
            .Tap("TrophyButton")
            .PerformActionAndRecord("down the list", () => game.ScrollWheel("px:560,1300", -900))
            .CompareWithSnapshot("Town");

        // Replaces the text of the name field, which must have been tapped before, and confirms
        // it.
        void EnterName(string name)
        {
            const int MaxNameLength = 12;
            // Twelve presses empty the field whatever it holds, since a name has at most that many
            // letters. Further presses on an empty field change nothing.
            for (var letter = 0; letter < MaxNameLength; letter++)
                game.PressKey(Key.Backspace);
            // The text is only queued here. The game needs the frames of the next line to read it
            // before the button is tapped.
            Keyboard.QueueInput(name);
            game.RunFor(0.5f);
            game.Tap("DoneButton");
        }
    }

    [FactWithGameFonts]
    public void ClaimingAMailMatchesItsSnapshot()
    {
        using var game = StartOnHomeScreen("Inbox");
        new FeatureScenario(game)
            .PerformActionAndRecord("post", SendMailWithRewards)
            .Tap("SettingsButtonController")
            .Tap("InboxButton")
            .Tap("InboxMailHolder")
            // A mail that is closed without a claim stays in the inbox.
            .PressEscape()
            .Tap("InboxMailHolder")
            .Tap("ClaimButton")
            .PressEscape()
            .PressEscape()
            .CompareWithSnapshot("Letter");

        // The mail carries energy, gems, items and a booster, so a single claim covers several
        // kinds of reward.
        static void SendMailWithRewards() =>
            InboxCheats.PostLetter("For you", "A comb!\nAnd more.", energy: 20, gem: 5, items: MakeupLevel3, boosters: "1");
    }

    /// <summary>The game asks for a rating after 13 customers, and again after 60.</summary>
    [FactWithGameFonts]
    public void RatingTheGameMatchesItsSnapshot()
    {
        using var game = StartOnHomeScreen("Rating");
        AppSettings.SettingOverridesByName["ReviewUrl"] = "https://example.org/review";
        // The setting was changed after the first start, so the game starts again with it, and
        // popups that open on the way home are closed once more.
        game.Restart();
        game.GoHomeAndClosePopupsUntil(() => game.PopupName == "none");
        new FeatureScenario(game)
            .Tap("PlayButton")
            .PerformActionAndRecord("thirteen customers", () => RatingCheats.SetDoneTasks(13))
            .Tap("YesButton")
            .PerformActionAndRecord("two stars", () => game.TapNode(PopupManager.FindActivePopup<RateUsPopup>()!.StarButtons[1].Node))
            .Tap("DoneButton")
            .PerformActionAndRecord("sixty customers", () => RatingCheats.SetDoneTasks(60))
            .Tap("CloseButton")
            .CompareWithSnapshot("Question");
    }
}
