namespace Groundwork;

/// <summary>Something that is updated every frame without being a component.</summary>
public interface IUpdateable
{
    void Update();
}

/// <summary>Updates its entries once a frame on the main board, the last added first.</summary>
public sealed class MasterUpdateHandler : IUpdateable
{
    private readonly List<IUpdateable> _updatableBots = [];
    private readonly List<IUpdateable> _stillToUpdate = [];

    public void AddUpdatable(IUpdateable bot) => _updatableBots.Add(bot);

    public void RemoveUpdatable(IUpdateable bot)
    {
        _updatableBots.Remove(bot);
        _stillToUpdate.Remove(bot);
    }

    public void Update()
    {
        _stillToUpdate.Clear();
        _stillToUpdate.AddRange(_updatableBots);
        while (_stillToUpdate is [.., var bot])
        {
            _stillToUpdate.RemoveAt(_stillToUpdate.Count - 1);
            bot.Update();
        }
    }
}
