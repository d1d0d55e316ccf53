using Tests.ScreensTests;

namespace Tests.SoundTests;

public class PlayedSoundTests : ScreenTest
{
    [Fact]
    public void EachActionIsHeardOnce()
    {
        Arrange(user => user.Level = 3);
        Game.PutItem("11_3", 3, 4);
        Game.PutItem("11_3", 3, 5);
        Game.PutItem("12_2", 2, 5);
        Game.PutItem("12_2 jelly", 2, 4);
        Game.PutItem("12_1", 4, 4);

        Hear("BoardItemMerge_3", () => Game.Drag("3,4", "3,5"));
        Hear("BoardItemRemoveJelly", () => Game.Drag("2,5", "2,4"));
        Hear("", () => Game.Tap("3,3"));
        Hear("BoardItemSpawn", () => Game.Tap("3,3"));
        Hear("", () => Game.Tap("4,4"));
        Hear("ItemInInventory", () => Game.Drag("4,4", "InventoryButton"));
        Hear("ButtonPress LoadingScreen", () => Game.Tap("HomeButton"));
        Hear("ButtonPress", () => Game.Tap("SettingsButtonController"));
        Hear("ButtonPress", () => Game.Tap("CopyButton"));
        Hear("ButtonPress", () => Game.Tap("SettingsPopup/CloseButton"));
    }

    [Fact]
    public void EachScreenHasItsTune()
    {
        var music = Game.Master.SoundController.GameMusic;
        Assert.Equal("Gameplay", music.RequestedMusic?.Clip);
        Tap("HomeButton");
        Assert.Equal("Meta", music.RequestedMusic?.Clip);
        Tap("PlayButton");
        Assert.Equal("Gameplay", music.RequestedMusic?.Clip);
    }

    [Fact]
    public void MusicThatWasOffAtTheStartBeginsWhereSheTurnsItOn()
    {
        Game.Master.BoardEntity.Settings.IsMusicMuted = true;
        Game.User.SaveBoard();
        Game.Restart();
        Game.RunFor(1);
        Assert.Null(Game.Master.SoundController.GameMusic.RequestedMusic);
        PopupManager.Open<SettingsPopup>(popup => popup.Initialize());
        Game.RunFor(1);
        Tap("MusicSwitch");
        Assert.Equal("Gameplay", Game.Master.SoundController.GameMusic.RequestedMusic?.Clip);
    }

    /// <summary>The music is off, or it would drown everything.</summary>
    [Fact]
    public void WhereThereIsADeviceItPlaysTheClips()
    {
        Audio.HasDevice = true;
        try
        {
            Game.Master.BoardEntity.Settings.IsMusicMuted = true;
            Game.User.SaveBoard();
            Game.Restart();
            // What was to be heard of the start ends here.
            IsHeard();
            Assert.False(IsHeard());
            SoundEffects.PlayButtonPress();
            Assert.True(IsHeard());
            var jingle = Game.Master.SoundController.SfxConfig.FindSound(SoundController.Sounds.LevelEndLoop)!;
            Game.Master.SoundController.PlayMusic(SoundController.Sounds.LevelEndLoop);
            Assert.Equal((jingle.Clip, jingle.Volume), (Audio.Jingle.Clip?.Name, Audio.Jingle.Volume));
            // The next one is as loud, whether the last is still fading out or has done so.
            foreach (var pause in new[] { 0, 1 })
            {
                Game.Master.SoundController.StopJingle();
                Game.RunFor(pause);
                Game.Master.SoundController.PlayMusic(SoundController.Sounds.LevelEndLoop);
                Game.RunFor(1);
                Assert.Equal(jingle.Volume, Audio.Jingle.Volume);
            }
        }
        finally
        {
            Audio.HasDevice = false;
        }

        static bool IsHeard()
        {
            var samples = new float[5 * Audio.SampleRate];
            Audio.MixSamples(samples);
            return samples.Any(sample => sample != 0);
        }
    }

    private void Hear(string sounds, Action action)
    {
        Game.TakePlayedSounds();
        action();
        Settle();
        // An action may well complete what a customer wants.
        Assert.Equal(sounds, string.Join(' ', Game.TakePlayedSounds().Where(clip => clip != "TaskGoReady")));
    }
}
