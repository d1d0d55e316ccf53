/*
 * Plays through things found on the home screen and keeps a diary of them. Each test prepares a
 * game and chains its acts on a Passage, which waits for the game to settle after every act and
 * then writes an entry. The entry "before" is written just ahead of the first act, so what is set
 * up earlier belongs to it. GoesAs ends the chain: it restarts the game a minute later and ten
 * days later, adds what is shown then, and compares the diary under the given name.
 */
using Tests.TasksTests;

namespace Tests.FeaturesTests;

// What waits at home on any day: the album, the town with its post, and a question.
public sealed partial class PassageTests
{
    [Fact]
    [NeedsFonts]
    public void TheAlbum()
    {
        using var game = AtHome("");
        var album = ItemCollectionHandler.Current!;
        // The finds are marked before the Passage begins, so the album has rewards waiting in the
        // first entry. They are collected by three taps, the last of them after a change of page.
        foreach (var item in new ItemInfo[] { new(11, 9), new(151, 2), new(190, 1) })
            album.TryMarkGemClaimable(item);
        new Passage(game)
            .Tap("AlbumButton")
            .Tap("CollectRewardButton")
            .Act("look on", () => game.RunFor(4))
            .Tap("CollectRewardButton")
            .Act("the other page", () => game.TapOn(PopupManager.FindActivePopup<ItemCollectionPopup>()!.TabBar.buttons[1].Node))
            .Tap("CollectRewardButton")
            .Back()
            .Act("another find", () => album.TryMarkGemClaimable(new(151, 3)))
            .Tap("AlbumButton")
            .Act("up the page", () => game.ScrollWheel("px:560,1300", 60))
            .Act("and down", () => game.ScrollWheel("px:560,1300", -60))
            .GoesAs("Album");
    }

    [Fact]
    [NeedsFonts]
    public void TheTown()
    {
        using var game = AtHome("Leaderboard");
        new Passage(game)
            .Tap("TrophyButton")
            .Tap("ChangeNamePopup/NameField")
            .Act("a name that somebody has", () => Name("mei_saturn"))
            .Tap("ChangeNamePopup/NameField")
            .Act("one that nobody has", () => Name("Rosie77"))
            .Tap("CountryTab")
            .Act("up the list", () => game.ScrollWheel("px:560,1300", 30))
            .Tap("WorldTab")
            .Back()
            .Tap("TrophyButton")
            .Act("down the list", () => game.ScrollWheel("px:560,1300", -900))
            .GoesAs("Town");

        void Name(string name)
        {
            // Twelve presses are enough to remove "mei_saturn" with its ten letters before
            // "Rosie77" is typed. A name of more than twelve letters would leave a rest in front
            // of the new one.
            for (var letter = 0; letter < 12; letter++)
                game.PressKey(Key.Backspace);
            Keyboard.QueueInput(name);
            // The queued letters need some frames to reach the field before the button is tapped.
            game.RunFor(0.5f);
            game.Tap("DoneButton");
        }
    }

    [Fact]
    [NeedsFonts]
    public void ALetter()
    {
        using var game = AtHome("Inbox");
        // The letter is posted as an act, so the entry "before" shows home without it. It is
        // opened twice, first left unclaimed and then claimed, to record both ways out.
        new Passage(game)
            .Act("post", () => InboxCheats.PostLetter("For you", "A comb!\nAnd more.", energy: 20, gem: 5, items: "11_3", boosters: "1"))
            .Tap("SettingsButtonController")
            .Tap("InboxButton")
            .Tap("InboxMailHolder")
            .Back()
            .Tap("InboxMailHolder")
            .Tap("ClaimButton")
            .Back()
            .Back()
            .GoesAs("Letter");
    }

    [Fact]
    [NeedsFonts]
    public void AQuestion()
    {
        using var game = AtHome("Rating");
        // The setting is made before the restart, so the new start already finds it.
        Settings.Overrides["ReviewUrl"] = "https://example.org/review";
        game.Restart();
        game.ComeHomeTo(() => false);
        // Two counts of done tasks call up the question twice. The first time it is answered with
        // StarButtons[1], the second star as counting starts at 0; the second time it is closed
        // without an answer.
        new Passage(game)
            .Tap("PlayButton")
            .Act("thirteen customers", () => RatingCheats.SetDoneTasks(13))
            .Tap("YesButton")
            .Act("two stars", () => game.TapOn(PopupManager.FindActivePopup<ReviewPopup>()!.StarButtons[1].Node))
            .Tap("DoneButton")
            .Act("sixty customers", () => RatingCheats.SetDoneTasks(60))
            .Tap("CloseButton")
            .GoesAs("Question");
    }
}
