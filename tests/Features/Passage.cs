using Tests.DiariesTests;

namespace Tests.FeaturesTests;

/// <summary>What a player does in a feature, act by act, with an entry in the diary for each.</summary>
internal sealed class Passage(PlayedGame game, bool hasClips = false)
{
    private Diary? _diary;

    public Passage Tap(string place) => Act($"tap {place}", () => game.Tap(place));

    /// <summary>Taps a show away.</summary>
    public Passage Go() => Act("go on", () => game.Tap("px:560,2300"));

    public Passage Back() => Act("back", () => game.PressKey(Key.Escape));

    public Passage Take() => Act("pay", () => game.TakeFromStore());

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

    public void GoesAs(string name) => _diary!.Compare(name);

    private void Settle()
    {
        game.Step(0.2f);
        game.StepUntil(() => game.TakesInput && !game.Master.IsAnimating(), 30);
        // What still moves needs no fine steps.
        game.Frames(50, 1 / 20f);
    }
}
