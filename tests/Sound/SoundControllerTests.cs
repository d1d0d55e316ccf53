using static RibbonRoom.SoundController;

namespace Tests.SoundTests;

public sealed class SoundControllerTests : IDisposable
{
    private readonly HeadlessGame _game = new HeadlessGame().Start();

    private SettingsEntity SavedSettings => _game.Master.BoardEntity.Settings;
    private SoundController Controller => _game.Master.SoundController;

    public void Dispose() => _game.Dispose();

    [Fact]
    public void AClipIsSkippedIfItHasJustBeenPlayed()
    {
        SoundEffects.PlayButtonPress();
        _game.RunFor(0.05f);
        SoundEffects.PlayButtonPress();
        Assert.Equal(["ButtonPress"], _game.TakePlayedSounds());
        _game.RunFor(0.1f);
        SoundEffects.PlayButtonPress();
        Assert.Equal(["ButtonPress"], _game.TakePlayedSounds());
    }

    [Fact]
    public void DifferentClipsCanPlayAtTheSameTime()
    {
        foreach (var sound in new[] { Sounds.CollectCoin, Sounds.ItemMovedToBoard, Sounds.CollectCoin })
            SoundEffects.Play(sound);
        Assert.Equal(["CollectCoin", "ChestPositioned"], _game.TakePlayedSounds());
    }

    [Fact]
    public void TheButtonSoundIsPlayedOnlyOnceInAFrame()
    {
        SoundEffects.PlayButtonPress();
        SoundEffects.Play(Sounds.LoadingScreen);
        SoundEffects.PlayButtonPress();
        Assert.Equal(["ButtonPress", "LoadingScreen"], _game.TakePlayedSounds());
    }

    [Fact]
    public void TheSoundOfAMergeDependsOnTheItemLevelFromOneToTen()
    {
        Assert.Equal("BoardItemMerge_1", PlayMergeSound(itemLevel: 0));
        Assert.Equal("BoardItemMerge_2", PlayMergeSound(itemLevel: 2));
        Assert.Equal("BoardItemMerge_1", PlayMergeSound(itemLevel: 1));
        Assert.Equal("BoardItemMerge_10", PlayMergeSound(itemLevel: 99));

        string PlayMergeSound(int itemLevel)
        {
            SoundEffects.Play(Sounds.BoardItemMerge, itemLevel);
            _game.RunFor(0.1f);
            return Assert.Single(_game.TakePlayedSounds());
        }
    }

    [Fact]
    public void AFeatureCanAddASoundThatPlaysAfterADelay()
    {
        const Sounds PageTurn = Sounds.CardCollectionPageTurn;
        // The page turn has no sound yet, and a feature without sounds changes nothing.
        SoundEffects.Play(PageTurn);
        Controller.AddFeatureSounds(null);
        Controller.AddFeatureSounds([
            new()
            {
                SoundType = PageTurn,
                SFXItem = new() { Clip = "late" },
                Delay = 0.5f,
            },
            // Only the first sound of each type is used.
            new() { SoundType = PageTurn, SFXItem = new() },
        ]);

        SoundEffects.Play(PageTurn);
        _game.RunFor(0.4f);
        Assert.Empty(_game.TakePlayedSounds());
        _game.RunFor(0.2f);
        Assert.Equal(["late"], _game.TakePlayedSounds());
    }

    /// <summary>The prize screen's jingle is muted by both settings.</summary>
    [Fact]
    public void EachJingleIsMutedByTheSettingForSoundOrForMusic()
    {
        Assert.Equal(
            [Sounds.LevelEndLoop, Sounds.PrizeScreen, Sounds.RevealLikes],
            FindAudibleJingles(isSoundMuted: false, isMusicMuted: false)
        );
        Assert.Equal([Sounds.RevealLikes], FindAudibleJingles(isSoundMuted: true, isMusicMuted: false));
        Assert.Equal([Sounds.LevelEndLoop], FindAudibleJingles(isSoundMuted: false, isMusicMuted: true));
        Assert.Empty(FindAudibleJingles(isSoundMuted: true, isMusicMuted: true));

        List<Sounds> FindAudibleJingles(bool isSoundMuted, bool isMusicMuted)
        {
            (SavedSettings.IsSoundMuted, SavedSettings.IsMusicMuted) = (isSoundMuted, isMusicMuted);
            return [.. Enum.GetValues<Sounds>().Order().Where(CanStartJingle)];
        }
    }

    [Theory]
    [InlineData(false, false, "event")]
    [InlineData(true, false, "event")]
    [InlineData(false, true, "Gameplay")]
    [InlineData(true, true, "Gameplay")]
    public void MusicOfAnEventIsRequestedOnlyIfMusicIsNotMuted(bool isSoundMuted, bool isMusicMuted, string requestedMusic)
    {
        (SavedSettings.IsSoundMuted, SavedSettings.IsMusicMuted) = (isSoundMuted, isMusicMuted);
        Controller.PlayMusic(Sounds.Gameplay, new() { Clip = "event" });
        // A request without a file does not replace the event's music.
        Controller.PlayMusic(Sounds.Gameplay);
        Assert.Equal(requestedMusic, Controller.GameMusic.RequestedMusic?.Clip);
    }

    [Fact]
    public void ASoundEffectIsPlayedOnlyIfSoundIsNotMuted()
    {
        SavedSettings.IsSoundMuted = true;
        Assert.Empty(PlayEffect());
        SavedSettings.IsMusicMuted = true;
        Assert.Empty(PlayEffect());
        SavedSettings.IsSoundMuted = false;
        Assert.Single(PlayEffect());
        SavedSettings.IsMusicMuted = false;
        Assert.Single(PlayEffect());

        IEnumerable<string> PlayEffect()
        {
            // A clip is skipped if it has just been played.
            _game.RunFor(0.1f);
            _game.TakePlayedSounds();
            SoundEffects.Play(Sounds.ItemSell);
            return _game.TakePlayedSounds();
        }
    }

    private bool CanStartJingle(Sounds sound)
    {
        Controller.StopJingle();
        Controller.PlayMusic(sound);
        return Controller.CurrentJingle != null;
    }
}
