using Tests.ScreensTests;

namespace Tests.SoundTests;

public class PlayedSoundTests : ScreenTest
{
    [Fact]
    public void EachActionIsHeardOnce()
    {
        Arrange(user => user.Level = 3);
        Game.Put("11_3", 3, 4);
        Game.Put("11_3", 3, 5);
        Game.Put("12_2", 2, 5);
        Game.Put("12_2 jelly", 2, 4);
        Game.Put("12_1", 4, 4);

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
        Assert.Equal("Gameplay", music.Tune?.Clip);
        Tap("HomeButton");
        Assert.Equal("Meta", music.Tune?.Clip);
        Tap("PlayButton");
        Assert.Equal("Gameplay", music.Tune?.Clip);
    }

    [Fact]
    public void MusicThatWasOffAtTheStartBeginsWhereSheTurnsItOn()
    {
        Game.Master.BoardEntity.Settings.IsMusicMuted = true;
        Game.User.SaveBoard();
        Game.Reopen();
        Game.Step(1);
        Assert.Null(Game.Master.SoundController.GameMusic.Tune);
        PopupManager.Open<SettingsPopup>(popup => popup.Initialize());
        Game.Step(1);
        Tap("MusicSwitch");
        Assert.Equal("Gameplay", Game.Master.SoundController.GameMusic.Tune?.Clip);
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
            Game.Reopen();
            // What was to be heard of the start ends here.
            IsHeard();
            Assert.False(IsHeard());
            SoundRaiser.RaiseButtonPress();
            Assert.True(IsHeard());
            var jingle = Game.Master.SoundController.SfxConfig.Slot(SoundController.Sounds.LevelEndLoop)!;
            Game.Master.SoundController.PlayMusic(SoundController.Sounds.LevelEndLoop);
            Assert.Equal((jingle.Clip, jingle.Volume), (Audio.Jingle.Clip?.Name, Audio.Jingle.Volume));
            // The next one is as loud, whether the last is still fading out or has done so.
            foreach (var pause in new[] { 0, 1 })
            {
                Game.Master.SoundController.StopJingle();
                Game.Step(pause);
                Game.Master.SoundController.PlayMusic(SoundController.Sounds.LevelEndLoop);
                Game.Step(1);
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
            Audio.Mix(samples);
            return samples.Any(sample => sample != 0);
        }
    }

    private void Hear(string sounds, Action action)
    {
        Game.TakeSounds();
        action();
        Settle();
        // An action may well complete what a customer wants.
        Assert.Equal(sounds, string.Join(' ', Game.TakeSounds().Where(clip => clip != "TaskGoReady")));
    }
}
