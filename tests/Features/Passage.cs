using Tests.DiariesTests;

namespace Tests.FeaturesTests;

/// <summary>What a player does in a feature, act by act, with an entry in the diary for each.</summary>
internal sealed class Passage(HeadlessGame game, bool hasClips = false)
{
    private Diary? _diary;

    public Passage Tap(string place) => Act($"tap {place}", () => game.Tap(place));

    /// <summary>Taps a show away.</summary>
    public Passage Go() => Act("go on", () => game.Tap("px:560,2300"));

    public Passage Back() => Act("back", () => game.PressKey(Key.Escape));

    public Passage Take() => Act("pay", () => game.ConfirmPurchase());

    /// <summary>With a new start.</summary>
    public Passage Return(string name, Action act)
    {
        act();
        Settle();
        _diary!.WriteNews(name);
        return this;
    }

    public Passage Act(string name, Action act)
    {
        if (_diary == null)
        {
            Settle();
            _diary = new(game, hasClips: hasClips);
            _diary.Write("before");
        }
        act();
        Settle();
        _diary.Write(name);
        return this;
    }

    /// <summary>Whatever she has done, it is still so when she comes back, and what she has missed is told.</summary>
    /// <param name="comesBack">Not where the test goes on from here.</param>
    public void GoesAs(string name, bool comesBack = true)
    {
        if (comesBack)
        {
            ComeBack("a minute later", 60);
            ComeBack("ten days later", 10 * 86400);
        }
        _diary!.Compare(name);
    }

    private void ComeBack(string when, double secondsLater)
    {
        const int MostNews = 8;
        game.Restart(secondsLater);
        Settle();
        if (game.ScreenName == "board")
            game.Tap("HomeButton");
        Settle();
        for (var news = 0; news < MostNews && game.PopupName != "none"; news++)
        {
            // Most weekends have a board week.
            if (game.PopupName != nameof(BoardWeekPopup))
                _diary!.WriteNews($"{when}: {game.PopupName}");
            game.CloseTopPopup();
            Settle();
        }
        _diary!.WriteNews(when);
    }

    private void Settle()
    {
        game.RunFor(0.2f);
        game.RunUntil(() => game.AcceptsInput && !game.Master.AreRewardsFlying(), 30);
        // What still moves needs no fine steps.
        game.RunFrames(50, 1 / 20f);
    }
}
