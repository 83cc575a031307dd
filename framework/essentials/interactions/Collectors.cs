namespace Norvane;

// One for each kind of contact: collision or trigger, 2D or 3D.
public abstract class Collision2DCollector : Collector<Contact>;
public abstract class Trigger2DCollector : Collector<Collider>;
public abstract class CollisionCollector : Collector<Contact3D>;
public abstract class TriggerCollector : Collector<Collider3D>;

// One for each phase of a contact.
public class Collision2DEnterCollector : Collision2DCollector, IContactListener
{
    void IContactListener.WhenContactBegan(Contact contact) => Invoke(contact);
}
[Toolkit]
public class Collision2DStayCollector : Collision2DCollector, IContactListener
{
    void IContactListener.WhenContactStayed(Contact contact) => Invoke(contact);
}
[Toolkit]
public class Collision2DExitCollector : Collision2DCollector, IContactListener
{
    void IContactListener.WhenContactEnded(Contact contact) => Invoke(contact);
}

public class Trigger2DEnterCollector : Trigger2DCollector, ITriggerListener
{
    void ITriggerListener.WhenTriggerEntered(Collider other) => Invoke(other);
}
public class Trigger2DStayCollector : Trigger2DCollector, ITriggerListener
{
    void ITriggerListener.WhenTriggerStayed(Collider other) => Invoke(other);
}
public class Trigger2DExitCollector : Trigger2DCollector, ITriggerListener
{
    void ITriggerListener.WhenTriggerExited(Collider other) => Invoke(other);
}

[Toolkit]
public class CollisionEnterCollector : CollisionCollector, IContactListener3D
{
    void IContactListener3D.WhenContactBegan(Contact3D contact) => Invoke(contact);
}

[Toolkit]
public class CollisionStayCollector : CollisionCollector, IContactListener3D
{
    void IContactListener3D.WhenContactStayed(Contact3D contact) => Invoke(contact);
}

[Toolkit]
public class CollisionExitCollector : CollisionCollector, IContactListener3D
{
    void IContactListener3D.WhenContactEnded(Contact3D contact) => Invoke(contact);
}

[Toolkit]
public class TriggerEnterCollector : TriggerCollector, ITriggerListener3D
{
    void ITriggerListener3D.WhenTriggerEntered(Collider3D other) => Invoke(other);
}
[Toolkit]
public class TriggerStayCollector : TriggerCollector, ITriggerListener3D
{
    void ITriggerListener3D.WhenTriggerStayed(Collider3D other) => Invoke(other);
}
[Toolkit]
public class TriggerExitCollector : TriggerCollector, ITriggerListener3D
{
    void ITriggerListener3D.WhenTriggerExited(Collider3D other) => Invoke(other);
}
