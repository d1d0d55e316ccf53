/*
 * Checks that a popup which comes by itself waits while the player is busy and then opens exactly
 * once. For each pair of a place and a comer, Go brings the game to the place, Send triggers the
 * popup, and Leave frees the player if the popup has not opened yet. IsTold recognises the popup
 * by the name that Tell gives it. A second test lets two ended features say goodbye, each with two
 * popups that must not be mixed.
 */
using Tests.MetaTests;
using Tests.PopupsTests;

namespace Tests.ScreensTests;

/// <summary>What comes by itself, and what she is doing just then.</summary>
public class MomentTests : MakeoverTest
{
    private const string Chest = "px:560,1500";

    private static readonly string[] Places = ["home", "board", "way", "flight", "hold", "popup", "edit", "options", "reveal", "visit"],
        Comers = ["pass", "later", "absence", "prizes", "goodbye"];

    /// <summary>
    /// Ten places times five comers make 50 cases.
    /// </summary>
    public static IEnumerable<object[]> Cases => Places.SelectMany(place => Comers.Select(comer => new object[] { place, comer }));

    /// <summary>
    /// Taken by Go and released by Leave, so input stays blocked in between.
    /// </summary>
    private InputBlock? _hold;

    private static bool IsTold => PopupManager.FindActivePopup()?.GetReportedName() == "news";

    [Theory]
    [MemberData(nameof(Cases))]
    public void WhateverComesByItselfWaitsUntilSheIsFree(string place, string comer)
    {
        // After the last friend nobody else knocks.
        Arrange(place == "reveal" ? Game.Master.MainBoardData.MetaData.Characters.Count : 2, place == "reveal" ? 9 : 3);
        Go(place);
        Send(comer);
        // The way home and the flight are soon over, so they are checked while still under way.
        // The other places last, and three seconds give a popup that does not wait the time to
        // show itself.
        Game.RunFor(place is "way" or "flight" ? 0.1f : 3);
        // At home every comer may open at once, on the board only "later". So "board" with "pass"
        // must still be waiting here.
        Assert.Equal(place == "home" || (place, comer) is ("board", "later"), IsTold);
        if (!IsTold)
            Leave(place);
        Assert.True(Game.ListenFor(() => IsTold));
        Assert.True(PopupManager.GetActivePopupCount() == 1);

        // Once.
        Game.CloseTopPopup();
        Assert.False(Game.ListenFor(() => IsTold));
    }

    [Fact]
    public void BothHalvesOfAGoodbyeStayTogether()
    {
        Arrange(2, 3);
        foreach (var name in new[] { "hats", "season" })
            CurrentGame.Features!.StartHandler(new Leaver(name, name + " sticks"));
        List<string> told = [];
        // Each round runs a second and closes the popup it finds. The loop ends when a second
        // passes without one.
        for (Game.RunFor(1); PopupManager.FindActivePopup() is { } popup; Game.RunFor(1))
        {
            told.Add(popup.GetReportedName());
            Game.PressKey(Key.Escape);
        }
        Assert.Equal(["hats", "hats sticks", "season", "season sticks"], told);
    }

    private void Go(string place)
    {
        if (place is "board" or "way")
            Tap("PlayButton");
        if (place == "way")
            Game.Tap("HomeButton");
        else if (place == "flight")
            Win();
        else if (place == "hold")
            _hold = ScreenInput.Block();
        else if (place == "popup")
            PopupManager.Open<NoticePopup>(popup => popup.Initialize("key_ok", "key_ok", "open"));
        else if (place == "edit")
            Tap("EditCharacterIcon");
        else if (place is "options" or "reveal")
            Tap("TaskButton", "PayButton");
        else if (place == "visit")
            Tap("CharacterCollectionButton", "Card1/VisitButton");
    }

    /// <summary>
    /// Undoes what Go did. "way" and "flight" need no step, because they end by themselves.
    /// </summary>
    private void Leave(string place)
    {
        if (place == "reveal")
            Tap("ContinueButton", "ContinueButton", Chest, Chest);
        else if (place == "options")
            Tap("Option1", "ApplyOptionButton");
        else if (place == "hold")
            _hold!.Dispose();
        else if (place is not ("way" or "flight"))
            Back();
    }

    private void Send(string comer)
    {
        if (comer == "later")
            PopupManager.OpenWhenIdle<NoticePopup>(() => Tell("news"));
        else if (comer == "goodbye")
            CurrentGame.Features!.StartHandler(new Leaver("news"));
        else
        {
            // Set when the popup opens, not when the request is handed out. A postponed request
            // therefore stays due, and one that was shown does not return.
            var isTold = false;
            Teller.Add(() => isTold ? null : new(PopupPriority.News, () =>
                    {
                        isTold = true;
                        Tell("news");
                    }));
        }

        // The request is registered by now. What makes the game look for it differs: a direct
        // call, 31 minutes in the background or a flight of gems.
        if (comer == "pass")
            NextPopup.Look();
        else if (comer == "absence")
            Game.MinimizeFor(31 * 60);
        else if (comer == "prizes")
            Win();
    }

    private static void Tell(string name) =>
        PopupManager.Open<NoticePopup>(popup => popup.Initialize("key_ok", "key_ok", name), isAutomatic: true);

    private static void Win() =>
        new GameCollectableReward { Id = (int)CollectableType.Gem, Quantity = 5 }
            .GrantReward("test")
            .FlyToCounters();

    /// <summary>A feature whose turn is over.</summary>
    private sealed class Leaver(params string[] words) : FeatureHandlerBase, IEventRunHandler
    {
        private bool _isClosed;

        public EventRun EventRun => new(EndTimeMs: 0, IsJoined: true, _isClosed);

        public bool CanShowEndPopup => CurrentGame.IsHomeScreenSelected;

        public GrantedRewards ClaimRemainingRewards() => new([]);

        /// <summary>
        /// The first popup opens at once and the others are queued in the order of the words, so
        /// "hats" is followed by "hats sticks". From then on EventRun is created with the closed
        /// flag set.
        /// </summary>
        public void ShowEndPopup(GrantedRewards remainingRewards)
        {
            _isClosed = true;
            Tell(words[0]);
            foreach (var word in words.Skip(1))
                PopupManager.OpenWhenIdle<NoticePopup>(() => Tell(word));
        }
    }
}
