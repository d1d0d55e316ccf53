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
        foreach (var level in new[] { 0, 2, 1, 99 })
        {
            SoundEffects.Play(Sounds.BoardItemMerge, level);
            _game.RunFor(0.1f);
        }
        Assert.Equal(["BoardItemMerge_1", "BoardItemMerge_2", "BoardItemMerge_1", "BoardItemMerge_10"], _game.TakePlayedSounds());
    }

    [Fact]
    public void AFeatureCanAddASoundWithADelayAndTheFirstOfEachTypeIsUsed()
    {
        const Sounds PageTurn = Sounds.CardCollectionPageTurn;
        SoundEffects.Play(PageTurn);
        Controller.AddFeatureSounds(null);
        Controller.AddFeatureSounds([
            new()
            {
                SoundType = PageTurn,
                SFXItem = new() { Clip = "late" },
                Delay = 0.5f,
            },
            new() { SoundType = PageTurn, SFXItem = new() },
        ]);

        SoundEffects.Play(PageTurn);
        _game.RunFor(0.4f);
        Assert.Empty(_game.TakePlayedSounds());
        _game.RunFor(0.2f);
        Assert.Equal(["late"], _game.TakePlayedSounds());
    }

    [Fact]
    public void EachJingleIsMutedByTheSettingForSoundOrForMusic()
    {
        Assert.Equal([Sounds.LevelEndLoop, Sounds.PrizeScreen, Sounds.RevealLikes], FindAudibleJingles());
        SavedSettings.IsSoundMuted = true;
        Assert.Equal([Sounds.RevealLikes], FindAudibleJingles());
        SavedSettings.IsMusicMuted = true;
        Assert.Empty(FindAudibleJingles());
        SavedSettings.IsSoundMuted = false;
        Assert.Equal([Sounds.LevelEndLoop], FindAudibleJingles());

        List<Sounds> FindAudibleJingles() => [.. Enum.GetValues<Sounds>().Order().Where(CanStartJingle)];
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
