namespace RibbonRoom;

/// <summary>A component that others find in the service locator for as long as it lives.</summary>
public abstract class SceneService<T> : GameComponentService
    where T : SceneService<T>
{
    protected override void OnCreate()
    {
        base.OnCreate();
        ServiceLocator.Instance.Register((T)this);
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        ServiceLocator.Instance.Unregister<T>();
    }
}
