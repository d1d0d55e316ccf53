namespace Workbench;

// Short cuts to a situation. They change the record behind the game's back, so they restart it to be seen.
public sealed partial class Script
{
    private void Arrange(string[] words)
    {
        switch (words)
        {
            case ["set", var name, var value]:
                var field = typeof(UserEntity).GetField(name) ?? throw new PlayException($"The player has no '{name}'");
                field.SetValue(game.User, Convert.ChangeType(value, field.FieldType));
                game.User.SaveBoard();
                game.Reopen();
                break;
            case ["equip", var level, var boosters]:
                game.Equip(int.Parse(level), int.Parse(boosters));
                break;
            case ["stock"]:
                game.Stock();
                break;
            case ["makeover", var character, var tasksDone]:
                game.SkipMakeoverTo(int.Parse(character), int.Parse(tasksDone));
                break;
            case ["setting", var name, var value]:
                Settings.Overrides[name] = value;
                break;
            case ["lessons"]:
                Bench.SetLessons(true);
                break;
            case ["follow", var step]:
                new Pupil(game).FollowUntil(int.Parse(step));
                break;
            case ["reach", var level]:
                new Pupil(game).PlayUntil(() => game.User.Level >= int.Parse(level));
                break;
            case ["language", var language]:
                Device.Language = language;
                break;
            default:
                throw new PlayException($"There is no such command: {string.Join(' ', words)}");
        }
    }
}
