/*
 * Checks the rules that decide whether a requested sound is heard: repeats are thinned out, merge
 * levels are kept within their range, features add sounds of their own, and two switches mute
 * effects, jingles and music. The tests send requests to a started headless game, let its time
 * pass, and compare the clips returned by TakePlayedSounds, which hands over the clips played
 * since it was last called.
 */
using static RibbonRoom.SoundController;

namespace Tests.SoundTests;

public sealed class SoundRuleTests : IDisposable
{
    private readonly HeadlessGame _game = new HeadlessGame().Start();

    private SettingsEntity Switches => _game.Master.BoardEntity.Settings;
    private SoundController Controller => _game.Master.SoundController;

    public void Dispose() => _game.Dispose();

    [Fact]
    public void OnlyARunOfTheSameClipIsThinnedOut()
    {
        // The presses come at 0, 0.05 and 0.15 seconds. The second is too close to the first and
        // is dropped, so two remain.
        foreach (var pause in new[] { 0.05f, 0.1f, 0.15f })
        {
            SoundEffects.PlayButtonPress();
            _game.RunFor(pause);
        }
        Assert.Equal(["ButtonPress", "ButtonPress"], _game.TakePlayedSounds());

        foreach (var kind in new[] { Sounds.CollectCoin, Sounds.ItemMovedToBoard, Sounds.CollectCoin })
            SoundEffects.Play(kind);
        Assert.Equal(["CollectCoin", "ChestPositioned"], _game.TakePlayedSounds());
    }

    [Fact]
    public void OneTapClicksOnceHoweverManyAskForIt()
    {
        SoundEffects.PlayButtonPress();
        SoundEffects.Play(Sounds.LoadingScreen);
        SoundEffects.PlayButtonPress();
        Assert.Equal(["ButtonPress", "LoadingScreen"], _game.TakePlayedSounds());
    }

    [Fact]
    public void MergesClimbTheLadderAndStayOnItsEnds()
    {
        // The pause in the loop matters, because levels 0 and 1 share a clip and could otherwise
        // count as repeats.
        foreach (var level in new[] { 0, 2, 1, 99 })
        {
            SoundEffects.Play(Sounds.BoardItemMerge, level);
            _game.RunFor(0.1f);
        }
        Assert.Equal(["BoardItemMerge_1", "BoardItemMerge_2", "BoardItemMerge_1", "BoardItemMerge_10"], _game.TakePlayedSounds());
    }

    [Fact]
    public void AFeatureBringsItsSoundAndTheFirstEntryWins()
    {
        const Sounds Kind = Sounds.CardCollectionPageTurn;
        // No feature has added this sound yet, so the request must stay silent, which the first
        // check below covers too.
        SoundEffects.Play(Kind);
        Controller.AddFeatureSounds(null);
        Controller.AddFeatureSounds([
            new()
            {
                SoundType = Kind,
                SFXItem = new() { Clip = "late" },
                Delay = 0.5f,
            },
            new() { SoundType = Kind, SFXItem = new() },
        ]);

        SoundEffects.Play(Kind);
        _game.RunFor(0.4f);
        // 0.4 seconds have passed, less than the delay of 0.5. After 0.2 more, the first entry is
        // heard and the second, which names no clip, has not replaced it.
        Assert.Empty(_game.TakePlayedSounds());
        _game.RunFor(0.2f);
        Assert.Equal(["late"], _game.TakePlayedSounds());
    }

    [Theory]
    [InlineData(false, false, "LevelEndLoop PrizeScreen RevealLikes")]
    [InlineData(true, false, "RevealLikes")]
    [InlineData(false, true, "LevelEndLoop")]
    [InlineData(true, true, "")]
    public void EachSwitchSilencesItsOwn(bool soundOff, bool musicOff, string jingles)
    {
        (Switches.IsSoundMuted, Switches.IsMusicMuted) = (soundOff, musicOff);

        Assert.Equal(jingles, string.Join(' ', Enum.GetValues<Sounds>().Order().Where(StartsAJingle)));

        Controller.PlayMusic(Sounds.Gameplay, new() { Clip = "event" });
        // This request names no clip and must leave the requested music as it is.
        Controller.PlayMusic(Sounds.Gameplay);
        Assert.Equal(musicOff ? "Gameplay" : "event", Controller.GameMusic.RequestedMusic?.Clip);

        SoundEffects.Play(Sounds.ItemSell);
        Assert.Equal(soundOff, _game.TakePlayedSounds() is []);
    }

    private bool StartsAJingle(Sounds kind)
    {
        // A jingle still running from the previous kind would be mistaken for one started by this
        // kind.
        Controller.StopJingle();
        Controller.PlayMusic(kind);
        return Controller.CurrentJingle != null;
    }
}
